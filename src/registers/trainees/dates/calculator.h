#pragma once

#include "core/edition.h"

// Periods of the two-year traineeship and of subordinate technical work, and what one is worth in the other.
namespace Tirocinio {

struct Durata
{
    int mesi = 0; // of thirty days
    int giorni = 0;
    int effettivi = 0; // days of the calendar

    static Durata tra(QDate dal, QDate al);
    Durata operator+(const Durata &altra) const;
    Durata nellAltraForma(const Edizione &edizione, bool daBiennale) const;
};

} // namespace Tirocinio
