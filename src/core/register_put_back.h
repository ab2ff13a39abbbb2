#pragma once

#include "core/session.h"

// One file holds the register, but what it has given out lies outside it too: protocol numbers on letters, the keys of
// dues at the bank, those of documents in the names of files. An older copy that takes its place would give them again,
// to others. Whichever way it came back, its next protocol entry asks where to go on, and those keys go on after the
// lost ones.
//
// Each program that starts, sees a new day or ends leaves a mark in the register, then notes it in a file beside it and
// in its user's settings. A register whose mark is older than one of these is a copy that somebody has put back by
// hand: alone, or with its folder, which brings its own file back, too.
namespace RegistroRimesso {

// By a program that puts a copy in the place of a register, which may be damaged or missing.
void annota(Database &copia, const QString &sostituito, const QDateTime &adesso);

// Looks at the marks and leaves a new one; where somebody saves just then, only at the next occasion.
void segna(const Sessione &sessione);
// The same, once the day's copy is made. The first user who can enter what is missing is told, and nobody after him.
void controlla(const Sessione &sessione);

} // namespace RegistroRimesso
