#pragma once

#include "letters/multiple/merge_rows.h"

namespace StampeMultiple {

// The new members, in the workbook that their pension fund wants.
void esportaInarCassa(const Sessione &sessione, const Lotto &lotto, const QString &percorso);

} // namespace StampeMultiple
