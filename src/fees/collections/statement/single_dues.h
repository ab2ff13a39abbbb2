#pragma once

#include "fees/collections/statement/statement.h"

// Dues entered and corrected by hand.
namespace Quote {

struct Scadenza : Dovuta
{
    Euro abbuono;
    QDate dataAbbuono;
    Euro pagato; // only read
};

// Refuses when another workstation has deleted it.
Scadenza leggiScadenza(Database &db, qint64 chiave);
// A new one without a key; of a stored one subject, year and payments stay.
void salvaScadenza(const Sessione &sessione, qint64 chiave, const Scadenza &scadenza);
// Its payments stay, and go to the year's other open dues.
void eliminaScadenza(const Sessione &sessione, qint64 chiave);

// Whether the year's run for these people has a reduced national share; nothing without a run.
std::optional<bool> conQuotaAgevolata(Database &db, const QString &classe, int anno);

} // namespace Quote
