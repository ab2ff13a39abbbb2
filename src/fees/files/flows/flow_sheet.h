#pragma once

#include "fees/files/flows/flow_row.h"

namespace Quote {

// Asks where to, and writes the rows of tmpFlusso, or only those with an error, as a workbook.
void EsportaFlusso(const Sessione &sessione, TracciatoFlusso tracciato, const QString &codiceFlusso, bool soloErrati);

} // namespace Quote
