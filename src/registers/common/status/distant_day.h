#pragma once

#include "ui/dialogue.h"
#include "ui/fields.h"

// A deliberation or a payment with a mistyped year counts from then on, and nobody is told: a day more than a year
// ahead is asked about first.
inline void confermaLontane(Dialogo &dialogo, std::initializer_list<CampoData *> date)
{
    for (CampoData *campo : date) {
        const QDate giorno = campo->scrivibile() ? campo->data() : QDate();
        proseguiSe(giorno <= dialogo.oggi().addYears(1)
                       || dialogo.confermaConNo(u"La data %1 è fra più di un anno. È giusta?"_s.arg(testoData(giorno)),
                                                {}, Icona::Avviso),
                   campo);
    }
}

// In January last year's date is typed out of habit.
inline void confermaDopoLaDomanda(Dialogo &dialogo, CampoData *delibera, QDate domanda)
{
    const QDate giorno = delibera->data();
    proseguiSe(!giorno.isValid() || giorno >= domanda
                   || dialogo.confermaConNo(u"La delibera del %1 è precedente alla domanda, del %2. È giusta?"_s.arg(
                                                testoData(giorno), testoData(domanda)),
                                            {}, Icona::Avviso),
               delibera);
}
