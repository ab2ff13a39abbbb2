#pragma once

#include "core/session.h"

// One file holds the register, but what it has given out lies outside it too: protocol numbers on letters, the keys of
// dues at the bank, those of documents in the names of files. An older copy that takes its place would give them again,
// to others. Whichever way it came back, its next protocol entry asks where to go on, and those keys go on after the
// lost ones.
namespace RegistroRimesso {

// By a program that puts a copy in the place of a register, which may be damaged or missing.
void annota(Database &copia, const QString &sostituito, const QDateTime &adesso);

// By each program at its start and on each new day, once the day's copy is made: each workstation leaves a mark in the
// register and notes it here. Who doesn't find his own has a copy before him that somebody has put back by hand. The
// first one at a desk tells the office what to do, and nobody after him.
void controlla(const Sessione &sessione);

} // namespace RegistroRimesso
