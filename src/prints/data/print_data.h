#pragma once

#include "core/session.h"

// What prints keep in the workstation's own print database.
namespace Stampe {

// An empty work table as the schema of the program's own databases describes it, in place of the one of that name.
void creaTabella(const Sessione &sessione, const QString &nome, const QString &database = u"locale"_s);

// Stores a query, or its rows of now as a table, in place of the query or work table that had the name. A table forgets
// that texts compare without regard to case: say COLLATE NOCASE where it matters.
void CreaLocalQueryDef(Database &db, const QString &sql, const QString &nome);
void CreaLocalTabella(Database &db, const Condizione &sql, const QString &nome);
// Numbers the rows of such a table in its column ProgressivoStampa, in their order.
void rinumera(Database &db, const QString &tabella);

} // namespace Stampe
