#pragma once

struct sqlite3;

// LIKE, upper and lower that know accented letters, senza_accenti and the collation "nomi" (names.h), unisci (join or
// add) and totext; registered on every connection.
void registraFunzioniSql(sqlite3 *maniglia);
