#pragma once

#include "fees/collections/statement/statement.h"

// Payments entered by hand. Each change is one transaction with the receipt number, the due and the web mark.
namespace Quote {

// Ties it to the due that it names, else to one of its year; what that doesn't take goes to the next ones. Returns its
// key. Where receipts are numbered, one without a number gets the next.
qint64 registraVersamento(const Sessione &sessione, Versamento versamento, bool conFlusso);
// Subject and year stay those of the stored payment, and its due if it has one.
void modificaVersamento(const Sessione &sessione, qint64 chiave, Versamento versamento, bool conFlusso);
void eliminaVersamento(const Sessione &sessione, qint64 chiave);

// Refuses when another workstation has deleted it.
Versamento leggiVersamento(Database &db, qint64 chiave);

} // namespace Quote
