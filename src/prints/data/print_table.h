#pragma once

#include "core/session.h"
#include "registers/common/status/status_engine.h"

// Whom a list of members shows, in which order, and how much of each.
struct SceltaStampa
{
    enum Ordine { PerNumero, PerCognome, PerDataIscrizione, PerSezione, PerAnzianita };

    // The register on a day. Without states: the members that this workstation has chosen (tmp_rag), in their order.
    clsStatus::Situazione situazione;
    bool cancellatiPerDelibera = false; // the first day of the cancelled is one of deliberation, not of effect
    int nrAlbo = 0; // DORVALIS alone keeps its registers apart
    QString dallaLettera; // of the surname; none: everybody
    QString allaLettera;
    std::optional<QString> sezione; // empty: those without one
    QString sezioneDelSettore; // has a sector of this section, or that very sector
    QString settore;
    Ordine ordine = PerCognome;

    int profilo = 0; // of consents
    bool disciplina = false; // fills SchedaDisciplinare, where the settings publish it
    bool studiMultipli = false; // adds assocCodiceM and assocNrSezioneM
};

namespace Stampe {

// Makes the work tables that the lists of members read; the register itself is only read. Returns the number of rows.
// - qStampa: the print row joined with addresses, titles, practice and status, blanked, numbered and completed. A name
//   that an earlier query has taken, and every cd_matr, is prefixed with its query's: qProfessionista_cd_matr.
//   NumeroRegistro and DataRegistro are his registration on the register that is printed, as people read it.
// - qAbilitazioni: each member's first four sectors.
int creaQStampa(const Sessione &sessione, const SceltaStampa &scelta);

// qStampa of the trainees that this workstation has chosen (tmp_prat): print row, postal address and title.
int creaQStampaPraticanti(const Sessione &sessione);

} // namespace Stampe
