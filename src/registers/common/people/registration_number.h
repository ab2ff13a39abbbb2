#pragma once

#include "core/session.h"

// The registration number as people read it: in some editions the number alone, in others with the letter of the
// section; on the Elenco Speciale members have another number, and where one may be registered in two sections the
// second follows ("A 12, B 5"). Some customers write it in their own way. All are expressions over ragioniere (class
// C), praticante (P) or associati (A).
namespace NumeroIscrizione {

// "12 A", "12", or "-" without a number. It begins with the digits, so that CAST(... AS INTEGER) sorts it.
QString espressione(const Sessione &sessione, QStringView classe, bool senzaLettera = false);
// "A 12", "12", or nothing: the order of reports and letters (FormulaNumeroIscrizione).
QString espressioneTesto(const Sessione &sessione, QStringView classe);
// The section alone, "-" without one.
QString espressioneSezione(const Sessione &sessione, QStringView classe);

// The number of one person, letter first.
QString testo(const Sessione &sessione, QStringView classe, int chiave);
// One of these expressions over a member's row that has been read, which may speak of another day: Storia::iscrizione.
QString testo(Database &db, const QString &espressione, const Record &iscritto);

// One of these expressions for those whom a list or an event has on that register: they may be on the other one by now.
QString sulRegistro(QString espressione, const QString &elencoSpeciale);
// The sort fields of a report that lists them by it.
QStringList campiOrdine(const Edizione &edizione, QStringView classe);

} // namespace NumeroIscrizione
