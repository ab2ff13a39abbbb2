#pragma once

#include "fees/files/orders/dues_export.h"

namespace Quote {

// The members' dues in the tax collector's reduced layout: one record for each member and plan of instalments.
OrdiniScritti PreparaFileCorit(Database &db, const clsExportQuote &scelte);

// How far apart the instalments are: "ME", "BI", "TR", "QU", "SE"; blanks for a single one, else "errore".
QString CodicePeriodicita(int rate, QDate prima, QDate ultima);

} // namespace Quote
