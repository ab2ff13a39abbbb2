#pragma once

#include "protocol/service/print_query.h"

namespace Protocollo {

// The changes of incoming and outgoing entries that were made in those days: a condition on prot_reg_mod.
Condizione modificheTra(QDate dal, QDate al);

// Builds the work table ProtGG that registers and receipts print: these entries, with the fingerprints that their
// attachments have now, then these changes (a condition on prot_reg_mod). Returns the first entry's number, 0 without
// entries. Refuses entries that were numbered month by month.
int ElaboraProt(const Sessione &sessione, const VociDaStampare &voci, const Condizione &modifiche = {u"FALSE"_s, {}});

} // namespace Protocollo
