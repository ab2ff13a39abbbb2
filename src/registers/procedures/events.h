#pragma once

#include "core/session.h"
#include "registers/common/status/history.h"

// The dated events of a member, from which his status follows.
namespace Eventi {

// The event that an application led to. It repeats the application's register, numbers, protocol and effective dates.
void daDomanda(Database &db, qint64 domanda, QDate data, std::optional<int> sospensione = {});

// Gives the member's record the numbers and section of this event, and the dates of his latest registrations by that
// day: after one was taken back, and on the day of a passage that was decided ahead.
void aggiornaPosizione(Database &db, const Record &evento, QDate oggi);

// A member's history, newest first: row, date, register, text.
Condizione storico(int cdMatr);
// The event that a list showed, by its riga, cd_matr, cd_tip_evento and dt_evento. Refuses one that another
// workstation has deleted or moved: its row may be somebody else's by now.
Record rileggi(Database &db, const Record &elencato);
// The events that go when this one is taken back: itself, or both halves of a passage. Refuses all but the latest, the
// first registration, and suspensions, which have a window of their own.
QList<qint64> daEliminare(Database &db, const Record &elencato);
void eliminaUltimo(const Sessione &sessione, const Record &elencato); // with its application
// An event and its application.
void elimina(Database &db, qint64 evento);

// The days on which the first and the latest of a member's events on a register take effect; invalid without any. A
// cancellation after the given day only ends what begins on it.
struct Periodo
{
    QDate primo;
    QDate ultimo;
};
Periodo periodo(const Storia &storia, bool elencoSpeciale, QDate inizio = QDate(9999, 12, 31));
// Refuses who isn't on the register today, or will have left it by the day from which a decision counts.
void esigiIscritto(const Storia &storia, bool elencoSpeciale, QDate dal);
// The refusal of a decision that the event of that day would override.
QString senzaEffetto(QDate evento);

// Once a change is committed: whether it is to be told to the Ministry, for who has a law-818 code.
void chiediVariazione818(const Sessione &sessione, int cdMatr);

} // namespace Eventi
