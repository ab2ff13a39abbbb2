#pragma once

#include "office.h"

namespace Anni {

// Updates a copy of the register to the release that it has already. Returns a line for each column that this changes,
// and for all that the update says: there should be none. It may empty work tables and remember its own run.
QStringList cambiatiDallAggiornamento(const Ufficio &ufficio, const QString &edizione);

} // namespace Anni
