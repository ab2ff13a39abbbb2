#pragma once

#include "platform/database/database.h"

// A table of one file under its own name in another's connection, to be read and written there.
namespace TabelleCollegate {

// Drops the destination's own table of that name. The name then means the source's table, if the source has one written
// just so; its file stays attached while the connection lasts.
void RicollegaTabelle(Database &origine, Database &destinazione, const QString &tabella);

// Removes the database's own table of that name, never an attached one. One that is missing or can't go is no error.
void EliminaDefTabella(Database &db, const QString &tabella);

} // namespace TabelleCollegate
