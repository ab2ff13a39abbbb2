#pragma once

#include "platform/reports/layout.h"

class Database;

// The rows of a report: one select that gives every column of its layout.
struct InterrogazioneReport
{
    const LayoutReport &layout;
    const Formule &formule;
    Condizione selezione; // in the formula language, as the next one
    Condizione selezioneGruppi;

    Condizione sql(Formule::Uso uso = Formule::PerRiga) const;
    // The database refuses the select: finds the line of the layout that is at fault and throws with it.
    void trovaDifetto(Database &db) const;

private:
    Condizione righe() const; // which, and in what order
    Condizione dove() const;
    Condizione colonna(size_t quale, Formule::Uso uso) const;
};
