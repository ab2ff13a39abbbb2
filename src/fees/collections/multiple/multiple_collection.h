#pragma once

#include "fees/common/dues.h"
#include "fees/common/subjects.h"

// Many open dues closed in one pass.
namespace Quote {

// The open dues of a year, one group after the other.
Condizione sqlQuoteAperte(const Edizione &edizione, int anno, const std::vector<Soggetti> &gruppi);

struct DaRiscuotere
{
    qint64 dovuta;
    QString causale = {};
};
struct Riscosse
{
    int quante = 0;
    Euro totale;
};
// Each due that is still open gets a payment of what is left, with the next receipt number of the whole table. After an
// error the dues before it stay paid; after a stop none does.
Riscosse riscuoti(const Sessione &sessione, const std::vector<DaRiscuotere> &quote, QDate giorno, bool conFlusso);

} // namespace Quote
