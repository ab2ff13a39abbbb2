#pragma once

#include "fees/common/dues.h"

// clsCreaQuote: a single due, with all that belongs to it in one transaction. Each returns the key of the due.
namespace Quote {

// Still to be paid; its subject is marked for publication.
qint64 CreaQuota(const Sessione &sessione, const Dovuta &dovuta);

// Nothing is asked for it: it stands as paid on the day of its creation, without a payment.
qint64 CreaQuotaAZero(Database &db, const Dovuta &dovuta);

struct Saldo
{
    QDate data; // without one, the day the due was created
    QString causale;
    int ricevuta = 0; // 0 where receipts are not numbered
    bool flusso = false; // marks the payment for accounting
};
// Paid in full already, with a payment of what its subject had not paid in before.
qint64 CreaQuotaPagata(Database &db, const Dovuta &dovuta, const Saldo &saldo);

} // namespace Quote
