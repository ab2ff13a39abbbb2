#pragma once

#include "ui/lists.h"

// The events in the life of a professional company (STP), and their motives.
namespace clsStpStatus {

QString evento(const QString &codice); // "Iscrizione"
// Those of one event; the end of a suspension keeps the motive of its beginning.
std::vector<VoceLista> motivi(const QString &evento);

// The same in SQL, over the columns of associati_status; the last over those of associati. Null for an unknown code.
QString sqlEvento();
QString sqlMotivo();
inline const QString sqlStato =
    u"CASE cd_stato_attuale WHEN 'IS' THEN 'Iscritta' WHEN 'SO' THEN 'Sospesa' WHEN 'CA' THEN 'Cancellata' END"_s;

} // namespace clsStpStatus

// Of a row of componenti_associati ("c."): who leaves a practice belongs to it until his day.
inline Condizione ancoraSocio(QDate giorno, const QString &riga = {})
{
    return {u"COALESCE(%1dt_cessazione > ?, 1)"_s.arg(riga), {giorno}};
}
