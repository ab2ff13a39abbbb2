#pragma once

struct sqlite3;

// LIKE, upper and lower that know accented letters; registered on every connection.
void registraFunzioniSql(sqlite3 *maniglia);
