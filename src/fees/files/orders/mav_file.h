#pragma once

#include "fees/files/orders/dues_export.h"

namespace Quote {

// Writes the CBI order file and, beside it, the listing for people to read.
OrdiniScritti PreparaFileMav(const Sessione &sessione, const clsExportQuote &scelte);
// What the bank or a debtor would stumble over, a line for each kind of fault; empty when there is none.
QString dubbiSuiMav(const Sessione &sessione, const clsExportQuote &scelte);
QString elencoEsteso(const QString &fileMav); // the listing of that file

} // namespace Quote
