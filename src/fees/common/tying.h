#pragma once

#include "fees/common/dues.h"

// Which dues a payment pays.
namespace Quote {

// Derives it from scratch for these people's year, so that it is the same in whatever order dues and payments came.
// What somebody, or a bank's file, meant for a due pays that one first, up to what it asks. Then all that is left pays,
// by its day, the dues by theirs, late fees last; but what is just the amount of one of them, or just what is open of
// it, pays that one, unless it is enough for an earlier one. Money given back is taken off what was paid last.
//
// A payment has a row for each due that it pays, and one, tied to none, for what no due takes. Whoever adds, changes or
// removes dues or payments calls it before he commits. Returns whose rows have changed.
QVariantList abbinaVersamenti(Database &db, QStringView classe, int anno, const QVariantList &chiavi);

} // namespace Quote
