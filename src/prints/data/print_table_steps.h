#pragma once

#include "core/session.h"

// The steps that complete a work table of member rows, whose key is qProfessionista_cd_matr.
namespace Stampe {

// DescrizioneSettori: the titles of the sectors that he had on that day, or that of his diploma; DescrizioneSettori2:
// the sectors' sections and descriptions.
void AggiungiDescrizioneSettori(const Sessione &sessione, const QString &tabella, QDate giorno);
// Where he came from, by his latest application for registration.
void AggiungiDatiDomandaIscrizione(const Sessione &sessione, const QString &tabella);
// DatiProfessionali: the bare names of what he has declared.
void AggiungiDatiProfessionali(Database &db, const QString &tabella);
// SchedaDisciplinare: the measures against him that are published on that day.
void AggiungiSchedaDisciplinare(const Sessione &sessione, const QString &tabella, QDate giorno);
// assocCodiceM and assocNrSezioneM of those who are in several practices on that day: all of them.
void AggiornaStudiAssociatiMultipli(const Sessione &sessione, const QString &tabella, QDate giorno);

// The work table qAbilitazioni: his first four sectors side by side, each with its exam and title of study.
void CreaQAbilitazioni(const Sessione &sessione, const QString &tabella);

} // namespace Stampe
