#pragma once

#include "fees/collections/statement/statement.h"

// Payments entered by hand, each whole, whatever dues it pays: its key is that of its first row. Each change is one
// transaction with the receipt number, the dues and the web mark.
namespace Quote {

// Returns its key. Where receipts are numbered, one without a number gets the next.
qint64 registraVersamento(const Sessione &sessione, Versamento versamento, bool conFlusso);
// Subject and year stay those of the stored payment, and the due that it is meant for.
void modificaVersamento(const Sessione &sessione, qint64 chiave, Versamento versamento, bool conFlusso);
void eliminaVersamento(const Sessione &sessione, qint64 chiave);

// What the subject has paid beyond his dues, for each year in which he has: so much can be given back. The payment with
// that key is being changed, and doesn't count.
std::map<int, Euro> crediti(Database &db, const Intestatario &chi, qint64 tranne = 0);

// Refuses when another workstation has deleted it.
Versamento leggiVersamento(Database &db, qint64 chiave);

} // namespace Quote
