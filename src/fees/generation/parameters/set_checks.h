#pragma once

#include "fees/generation/parameters/fee_set.h"

namespace Quote {

// Refuses a set whose amounts and conditions don't make sense, at the editor's control that holds the fault.
void verificaParametri(const ParametriQuota &parametri);

} // namespace Quote
