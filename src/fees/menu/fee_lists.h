#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

// The printed lists of a year's dues.
namespace Quote {

// What frmQuoteStampa hands back.
struct SceltaElencoQuote
{
    int anno = 0;
    bool albo = false;
    bool elenco = false;
    bool praticanti = false;
    bool societa = false;
    std::optional<Euro> importo; // only dues of this amount
};

// Both refuse when there is nothing to print.
Report elencoQuoteEmesse(const Sessione &sessione, const SceltaElencoQuote &scelta);
Report elencoQuoteARuolo(const Sessione &sessione, const SceltaElencoQuote &scelta);

} // namespace Quote
