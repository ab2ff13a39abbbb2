#pragma once

#include "core/session.h"
#include "protocol/service/entry.h"

namespace Protocollo {

// Who registered the entry, when, for whom and about what, as an XML file among its attachments. Every party must have
// a certified address.
void GeneraSegnatura(const Sessione &sessione, const Chiave &chiave);
// Its party is of a kind that has addresses: free text has none, nor has a list that stands for itself.
bool conRecapiti(const Voce &voce);

} // namespace Protocollo
