#pragma once

#include "fees/files/flows/flow.h"

namespace Quote {

// Records the payments of a flow that are not excluded, all or none. It first asks about the year of each due of
// interest, and refuses when a payer's account has changed since the flow was read.
void registraFlusso(const Sessione &sessione, const Flusso &flusso);

} // namespace Quote
