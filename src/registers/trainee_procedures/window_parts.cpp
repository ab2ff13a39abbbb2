/*
 * Supplies the read-only texts and the standard form buttons shared by these windows.
 */
#include "registers/trainee_procedures/window_parts.h"

Scritta *PratichePrat::valoreFisso(const QString &nome, const QString &testo)
{
    auto *scritta = conNome(nome, new Scritta(testo));
    // Lets the user select and copy the value with the mouse.
    scritta->setTextInteractionFlags(Qt::TextSelectableByMouse);
    return scritta;
}

Comandi PratichePrat::comandiModulo(const QString &uscita, const QString &testo)
{
    return {.conferma = {u"conferma"_s, u"&Conferma"_s},
            .annulla = {u"annulla"_s, u"&Annulla"_s},
            .uscita = {uscita, testo}};
}
