#pragma once

#include "platform/database/database.h"

// Beside a member's surname stands the same without accents, apostrophes and blanks, for the architects' search.
namespace CognomeRicerca {

// After every write of a surname, in its transaction. Without a key for everybody.
void aggiorna(Database &db, int cdMatr = 0);

} // namespace CognomeRicerca
