#pragma once

struct sqlite3;

// LIKE, upper and lower that know accented letters, unisci (join or add) and totext; registered on every connection.
void registraFunzioniSql(sqlite3 *maniglia);
