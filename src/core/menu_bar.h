#pragma once

#include "core/window.h"

// The menu bar of a window that is laid out.
QMenuBar *barraMenu(Finestra &finestra);

// A menu entry that leads to a window: disabled while there is none, or no right to open it.
QAction *voceMenu(Finestra &finestra, QMenu *menu, const QString &nome, const QString &testo, const QString &verso,
                  const std::function<void()> &azione);
