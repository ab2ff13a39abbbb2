#pragma once

#include "fees/files/accounts.h"

namespace Quote {

// Which open dues a payment goes to when it is not the amount of its own.
enum class MetodoMav { DallaMenoRecente, ARitroso };

struct CreditoMav
{
    Debitore debitore;
    Euro importo;
};

struct EsitoMav
{
    int elaborate = 0;
    int aggiornate = 0; // dues
    int superate = 0; // left out: since the reading they were recorded, or their due removed
    std::vector<CreditoMav> crediti;
};

// Records the dispositions of the work table that may update, all or none.
EsitoMav AggiornaQuoteMav(const Sessione &sessione, const QString &tabella, MetodoMav metodo,
                          const QString &tipoPagamento);

// Names a debtor in a message: "ROSSI ANNA A12".
QString DescrizioneIscritto(const Sessione &sessione, const Debitore &debitore);

} // namespace Quote
