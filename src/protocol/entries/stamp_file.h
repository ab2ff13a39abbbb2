#pragma once

#include "core/session.h"
#include "protocol/service/entry_key.h"

namespace Protocollo {

// Who registered the entry, when, for whom and about what, as an XML file among its attachments. Every party must have
// a certified address.
void GeneraSegnatura(const Sessione &sessione, const Chiave &chiave);

} // namespace Protocollo
