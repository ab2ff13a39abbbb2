#pragma once

#include "core/session.h"
#include "platform/database/table_rows.h"

// The state exams that trainees sit, and their candidates.
namespace Esami {

// Deleting an exam takes its candidates along.
inline const RigheTabella tabella{.nome = u"esami_abilitazione"_s};
Condizione elenco(int cdMatr); // all of them, or those of one trainee

RigheTabella candidati(int esame);
Condizione elencoCandidati(int esame, int cdMatr = 0); // for the grid
QString intestazione(const Record &candidato); // of a row of that list: "ROSSI ANNA (12)"

// Who is proposed for an exam. Never one who has passed, or is its candidate already.
struct Criteri
{
    QDate dal; // end of the traineeship
    QDate al;
    bool esterni = false; // also those admitted directly
    QList<int> semestri = {}; // whose attestation must have come in
    QDate escludiDal = {}; // with both days: leaves out who began under DPR 137/2012 and ends within them
    QDate escludiAl = {};
};
QVariantList ammissibili(Database &db, int esame, const Criteri &criteri);

// Returns how many were not candidates yet. An exam with one institute alone gives it to them.
int iscrivi(Database &db, int esame, const QVariantList &chiavi, QDate invito = {});
void togli(Database &db, int esame, const QVariantList &chiavi);
// A changed outcome is copied onto the trainee's record: a pass that is withdrawn leaves the latest of the others.
void salvaScheda(Database &db, Record &letta, const QVariantMap &cambiati);

// How the end of a traineeship is counted now: "G" in days, "M" in months, empty in years.
QString modoCalcolo(const Sessione &sessione);
// Counts all ends anew: with the new way of counting, or not at all.
void ricalcolaScadenze(const Sessione &sessione, const QString &modo);

} // namespace Esami
