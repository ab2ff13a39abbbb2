#include "registers/trainee_procedures/window_parts.h"

Scritta *PratichePrat::valoreFisso(const QString &nome, const QString &testo)
{
    auto *scritta = conNome(nome, new Scritta(testo));
    scritta->setTextInteractionFlags(Qt::TextSelectableByMouse);
    return scritta;
}

Comandi PratichePrat::comandiModulo(const QString &uscita, const QString &testo)
{
    return {.conferma = {u"conferma"_s, u"&Conferma"_s},
            .annulla = {u"annulla"_s, u"&Annulla"_s},
            .uscita = {uscita, testo}};
}

QMenuBar *PratichePrat::barraMenu(Finestra &finestra)
{
    auto *barra = new QMenuBar(&finestra);
    finestra.layout()->setMenuBar(barra);
    return barra;
}

QAction *PratichePrat::voceMenu(Finestra &finestra, QMenu *menu, const QString &nome, const QString &testo,
                                const QString &verso, const std::function<void()> &azione)
{
    QAction *voce = finestra.azione(nome, testo, azione);
    voce->setEnabled(Catalogo::apribile(finestra.sessione(), verso));
    menu->addAction(voce);
    return voce;
}
