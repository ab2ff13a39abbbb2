#pragma once

#include "platform/database/database.h"

namespace Quote {

// The dispositions of a work table as a workbook, with their summaries below them.
void esportaEsitiMav(Database &db, const QString &tabella, const QString &percorso);

} // namespace Quote
