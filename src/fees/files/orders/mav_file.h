#pragma once

#include "fees/files/orders/dues_export.h"

namespace Quote {

// Writes the CBI order file and, beside it, the listing for people to read.
OrdiniScritti PreparaFileMav(const Sessione &sessione, const clsExportQuote &scelte);
QString elencoEsteso(const QString &fileMav); // the listing of that file

} // namespace Quote
