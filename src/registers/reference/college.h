#pragma once

class Database;

// The college's own record.
namespace SchedaEnte {

void salva(Database &db, const QVariantMap &cambiati); // only the columns that the user changed

} // namespace SchedaEnte
