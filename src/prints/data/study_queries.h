#pragma once

#include "prints/data/print_query.h"

// Titles of study, one row for each person who has such a title.
namespace Stampe {

QueryStampa SQLTitoloStudioProf(); // qTitoloStudioProf: the first
// The same columns, their names ending in 2, Ult and Specializz.
QueryStampa SQLTitoloStudio2Prof(); // qTitoloStudio2Prof: the second
QueryStampa SQLUltimoTitoloStudioProf(); // qUltimoTitoloStudioProf
QueryStampa SQLSpecializzProf(); // qSpecializzProf: the first specialisation, and all their names in Specializzazioni

QueryStampa SQLTitoloStudioPrat(); // qTitoloStudioPrat: a trainee's first

} // namespace Stampe
