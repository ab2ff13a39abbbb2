#pragma once

#include "fees/common/dues.h"

// Which dues a payment pays. Payments and dues of one person and year belong together, in whatever order they come.
namespace Quote {

// The due that a payment of that amount goes to first: the given one, else the first open one of that amount, else the
// first that is open. Only when none is open, one of that amount or the first. Nothing in a year without dues.
std::optional<Record> primaDaPagare(Database &db, const Versamento &versamento);

// Ties a payment with its whole amount, which it returns.
Euro collega(Database &db, qint64 versamento, const Record &dovuta);

// What these people have paid for the year and no due has asked for goes to those that are open: payments without a
// due, and what a due got too much, as a row of its own. Whoever adds or changes dues or payments calls it before he
// commits. Returns whose dues it has paid.
QVariantList abbinaVersamenti(Database &db, QStringView classe, int anno, const QVariantList &chiavi);

} // namespace Quote
