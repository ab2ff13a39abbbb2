#pragma once

#include "fees/files/orders/dues_export.h"

namespace Quote {

// Fills tmpPreparazioneMav with what is to be collected, and stores qImportiMav, whose rows are the orders.
void selezionaMav(const Sessione &sessione, const clsExportQuote &scelte);

// The dues of one class that an order's account statement lists, over quote_dovute as d.
Condizione dovuteInEstratto(const clsExportQuote &scelte, const QString &classe);

} // namespace Quote
