#pragma once

namespace Quote {

// The unique key of a row of tb_quote_param, from its columns: "2024|0|0|0|0|0|P|0|0|30/12/1899|3||0|0".
QString ChiaveParametriQuota(const QVariantMap &riga);

} // namespace Quote
