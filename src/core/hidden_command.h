#pragma once

#include "core/window.h"

// A command for those who know its key, which is the access key of its text. Nothing on the screen tells of it.
inline QAction *comandoNascosto(Finestra &finestra, const QString &nome, const QString &testo,
                                const std::function<void()> &daFare)
{
    QAction *comando = finestra.azione(nome, testo, daFare);
    comando->setShortcut(QKeySequence::mnemonic(testo));
    finestra.addAction(comando);
    return comando;
}
