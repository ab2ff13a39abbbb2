#pragma once

#include "prints/lists/member_list.h"
#include "ui/lists.h"

// The members of the Ravi who have a specialisation, a qualification or an instrument.
struct ElencoPerCriterio
{
    enum Tipo { Specializzazione, Abilitazione, Strumentazione };

    Tipo tipo = Specializzazione;
    QVariant scelto; // the code of one of the voci
    ElencoIscritti elenco;

    static std::vector<VoceLista> voci(const Sessione &sessione, Tipo tipo);
    // The report with its rows, order and heading. Refuses without anybody.
    Report ImpostaSelezione(const Sessione &sessione) const;
};
