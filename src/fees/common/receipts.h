#pragma once

#include "platform/database/database.h"

// Numbers of payment receipts. Draw them inside the transaction that stores the payment.
namespace Ricevute {

// One receipt for all payments that a person makes on one day in one way, otherwise the next of the year and the kind.
// Kind "0" is any.
int numeroPerData(Database &db, QStringView classe, int cdMatr, QDate versamento, const QString &tipoPagamento);

// The last one of a competence year, a payment year and a channel, which run a sequence of their own; 0 without one.
int ultimo(Database &db, int annoCompetenza, int annoVersamento, const QString &tipoVersamento);

} // namespace Ricevute
