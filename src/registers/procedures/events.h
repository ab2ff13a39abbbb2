#pragma once

#include "core/session.h"

// The dated events of a member, from which his status follows.
namespace Eventi {

// The event that an application led to. It repeats the application's register, numbers, protocol and effective dates.
void daDomanda(Database &db, qint64 domanda, QDate data, std::optional<int> sospensione = {});

// A member's history, newest first: row, date, register, text.
Condizione storico(int cdMatr);
// Takes back the latest event with its application; a passage goes as a whole. Refuses the first registration, and
// suspensions, which have a window of their own.
void eliminaUltimo(const Sessione &sessione, qint64 evento);
// An event and its application.
void elimina(Database &db, qint64 evento);

// The member's status after his events changed: still inside the transaction that changed them.
void aggiornaStato(const Sessione &sessione, int cdMatr);
// What follows once that is committed: publication, and the question about law 818.
void pubblica(const Sessione &sessione, int cdMatr);

} // namespace Eventi
