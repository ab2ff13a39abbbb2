#pragma once

#include "letters/engine/letters.h"
#include "platform/reports/report.h"
#include "registers/practices/practices.h"

// What is printed about practices.
namespace StampeStudi {

void preparaElenco(const Sessione &sessione, Report &report, const Studi::Filtro &filtro); // stmasso2.rpt

// Which practices the Word list holds.
struct Scelta
{
    QString dallaLettera; // empty: no limit
    QString allaLettera;
    bool senzaCessati = false;
    QString ordine = u"ds_descrizione"_s; // a column
    QDate dal; // these limit the day that it is ordered by
    QDate al;
};
// With their current members.
DocumentoWord elenco(const Sessione &sessione, const Scelta &scelta);
DocumentoWord scheda(const Sessione &sessione, int gruppo);

// These name former members too. Whom they call registered though he is suspended stands in riserve(), a line for each.
QStringList riserve(Database &db, int gruppo);
DocumentoWord CertificatoSintetico(const Sessione &sessione, int gruppo, Firma firma);
DocumentoWord CertificatoDettagliato(const Sessione &sessione, int gruppo, Firma firma);

} // namespace StampeStudi
