/*
 * Gives a window its menu bar and the entries in it.
 */
#include "core/menu_bar.h"

QMenuBar *barraMenu(Finestra &finestra)
{
    auto *barra = new QMenuBar(&finestra);
    finestra.layout()->setMenuBar(barra);
    return barra;
}

QAction *voceMenu(Finestra &finestra, QMenu *menu, const QString &nome, const QString &testo, const QString &verso,
                  const std::function<void()> &azione)
{
    QAction *voce = finestra.azione(nome, testo, azione);
    // Asked once, when the entry is made: a later change of rights does not reach it.
    voce->setEnabled(Catalogo::apribile(finestra.sessione(), verso));
    menu->addAction(voce);
    return voce;
}
