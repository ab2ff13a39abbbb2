#pragma once

#include "platform/database/database.h"

// What has happened to a trainee, from his events: the questions that certificates, letters, dates and lists ask. Who
// registers again begins anew, and nothing that came before his last registration answers for him.
namespace Tirocinio {

// Conditions on a row of status_praticante, for the questions below.
inline const QString iscrizione = u"cd_tip_evento = 'IS' AND cd_mot_evento IN ('IS', 'TR')"_s;
inline const QString termine = u"cd_tip_evento = 'FP'"_s;
inline const QString libretto = u"cd_tip_evento = 'RE' AND cd_mot_evento = '03'"_s; // handed out
inline const QString sollecito = u"cd_tip_evento = 'RE' AND cd_mot_evento = 'RA'"_s;
// The interruption that began last: an older one may have been recorded after it.
inline const QString interruzione =
    u"cd_tip_evento = 'IN' AND NOT EXISTS (SELECT 1 FROM status_praticante d WHERE d.cd_matr = e.cd_matr "
    "AND d.cd_tip_evento = 'IN' AND d.dt_evento > e.dt_evento)"_s;
// That gave him his state: a registration for IS, not what has happened to him while he was registered.
inline const QString delloStato =
    u"cd_tip_evento = (SELECT cd_stato_corr FROM praticante p WHERE p.cd_matr = e.cd_matr) "
    "AND (cd_tip_evento <> 'IS' OR cd_mot_evento IN ('IS', 'TR')) AND cd_mot_evento IS NOT 'EF' "
    "AND (cd_tip_evento <> 'IN' OR %1)"_s.arg(interruzione);

// The latest event of a kind, with "riga".
std::optional<Record> ultimoEvento(Database &db, int cdMatr, const QString &quale);
// Its row, or that of his latest event at all, for the key that an expression gives.
QString sqlUltimoEvento(const QString &cdMatr, const QString &quale = u"1"_s);
// For a query of his events: those since his last registration, over status_praticante or its alias.
QString sqlAttuale(const QString &eventi);
// The same for his supervisors, over status_prof_praticante or its alias. Where nobody closed a stay, the next one did.
QString sqlPermanenzaAttuale(const QString &permanenze);

// When the practice began, over praticante or its alias: as it was typed; else with the first period attested, which
// only who came from another order may have begun before his registration. Its end is counted from no other day.
QString sqlInizioAttestato(const QString &praticante);
// ... else with the registration.
QDate inizio(Database &db, int cdMatr);
QString sqlInizio(const QString &praticante);
// When it began here: for who came from another order not before his registration.
QDate inizioQui(Database &db, int cdMatr);
QString sqlInizioQui(const QString &praticante);

// Conditions over praticante or its alias. It is completed: the office has decided so, or his record says it.
QString sqlCompiuto(const QString &praticante);
// He has become a member, whom his tax code names; of a kind, over the member's row "r".
QString sqlDivenutoIscritto(const QString &praticante, const QString &quale = u"1"_s);
// Such a kind: whoever is registered in section B may still sit the exam for A.
inline const QString fuoriDallaB = u"trim(r.\"Set\") IS NOT 'B'"_s;

} // namespace Tirocinio
