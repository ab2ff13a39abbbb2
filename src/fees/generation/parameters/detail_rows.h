#pragma once

#include "fees/generation/parameters/fee_set.h"

// The rows of tb_quote_param: the amounts of a split set, by the value of its key, by a range of dates, or by both.
namespace Quote {

struct RigaParametri
{
    QString valore; // code of the court, fund state or category, or section letter; empty in a set without a key
    QDate dal; // of birth or of registration, in a set split by a date
    QDate al;
    Euro importo;
    Euro nazionale; // a category has its own national share
};

// The rows that a set reads, with the columns of the table and the value of the key as "valore": those entered for its
// own emission, and only without any those of the other one.
Condizione selezioneRighe(const ParametriQuota &parametri);
std::vector<RigaParametri> leggiRighe(Database &db, const ParametriQuota &parametri);

// False when the set has a row for this value and this first day already.
[[nodiscard]] bool aggiungiRiga(Database &db, const ParametriQuota &parametri, const RigaParametri &riga);
// False when it is gone.
[[nodiscard]] bool eliminaRiga(Database &db, const QString &chiave);

} // namespace Quote
