#pragma once

#include "fees/files/flows/flow.h"

namespace Quote {

// Records the payments of a flow that are not excluded, all or none, as the flow shows them. It first asks about the
// year of each due of interest. Where a payer's account has changed since the flow was read, nothing is recorded: his
// rows are matched again, and his name is returned.
[[nodiscard]] QStringList registraFlusso(const Sessione &sessione, Flusso &flusso);

} // namespace Quote
