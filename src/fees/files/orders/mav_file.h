#pragma once

#include "fees/files/orders/dues_export.h"

namespace Quote {

// Writes the CBI order file and, beside it, the listing for people to read. Returns a warning for each order whose
// account statement adds up to another amount.
QStringList PreparaFileMav(const Sessione &sessione, const clsExportQuote &scelte);

} // namespace Quote
