#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

class QPrinter;

// Receipts on paper, of whole payments: each is known by its first row.
namespace Quote {

// The payments that share a receipt with this one; itself alone when it has no number.
QVariantList versamentiDellaRicevuta(Database &db, qint64 versamento);

// Writes their amounts in words and makes them this workstation's rows to print.
Report preparaRicevute(const Sessione &sessione, const QVariantList &versamenti);
// They count as printed only once the printer has them.
void stampaRicevute(const Sessione &sessione, const QVariantList &versamenti, QPrinter &stampante);

// Which payments of members to list.
struct RicercaRicevute
{
    bool diIscrizione = false; // only those made on the day on which his registration was deliberated
    QDate dal;
    QDate al;
    QString tipoPagamento; // empty for any
    QString tipoVersamento;
    std::optional<bool> stampate;
};
Condizione sqlRicevute(const RicercaRicevute &ricerca);
inline const QString tabellaRicevute = u"ricevute_trovate"_s;
// Lists them in that temporary table, a month at a time: a user who stops it keeps those listed so far.
// Returns how many there are in all.
int elencaRicevute(Database &db, const RicercaRicevute &ricerca);
// The days to choose from, the latest first.
QList<QDate> giorniRicevute(Database &db, bool diIscrizione);

} // namespace Quote
