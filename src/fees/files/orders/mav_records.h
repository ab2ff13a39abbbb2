#pragma once

#include "platform/values/fixed_record.h"

namespace Quote {

// The layouts of the CBI records that orders are written with, by their type: 14 to 70, and these two.
enum TipoRecordMav { TestaMav = 0, CodaMav = 99 };
const Tracciato &RecordMav(int tipo);
const Tracciato &record50Largo(); // with the two parts of a record 59

} // namespace Quote
