#pragma once

class Database;

namespace Stampe {

// The trainees without a qualification, not yet members, whose traineeship ends before the day of an exam, and not
// before a first day if there is one; by key or by name. Stores the query as qPraticantiAmmessiEsame and returns its
// text.
QString SQLPraticantiAmmessiEsame(Database &db, QDate esame, bool perNome, QDate dal = {});

} // namespace Stampe
