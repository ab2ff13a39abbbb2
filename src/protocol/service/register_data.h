#pragma once

#include "protocol/service/print_query.h"

namespace Protocollo {

// The changes of incoming and outgoing entries that were made in those days: a condition on prot_reg_mod.
Condizione modificheTra(QDate dal, QDate al);

// Builds the work table ProtGG that registers and receipts print: these entries, with the fingerprints that their
// attachments have now, then the changes of those days. Returns the first entry's number, 0 without entries. Refuses
// what was numbered month by month.
int ElaboraProt(const Sessione &sessione, const VociDaStampare &voci);

} // namespace Protocollo
