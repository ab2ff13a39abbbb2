#pragma once

#include "ui/grid.h"

#include <QShortcut>

// From the box that searches it, the arrows move through a grid: type, go down, press Enter.
inline void scorriDa(QWidget *casella, Griglia *griglia)
{
    const auto tasto = [&](Qt::Key quale, int passo) {
        auto *scorciatoia = new QShortcut(quale, casella);
        scorciatoia->setContext(Qt::WidgetShortcut);
        QObject::connect(scorciatoia, &QShortcut::activated, griglia, [griglia, passo] {
            if (griglia->righe() > 0)
                griglia->vaiA(std::clamp(griglia->rigaCorrente() + passo, 0, griglia->righe() - 1));
        });
    };
    tasto(Qt::Key_Up, -1);
    tasto(Qt::Key_Down, 1);
}
