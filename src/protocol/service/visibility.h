#pragma once

#include "core/session.h"
#include "protocol/service/entry_key.h"

// Conditions on the table of a register, under its own name.
namespace Protocollo {

// The entry has a topic that meets a condition on prot_contenuti.
Condizione conArgomento(const Chiave &registro, const Condizione &quale);
// The user at the desk may see the entry. Who was notified of it may, whatever its workflow.
Condizione vociVisibili(const Sessione &sessione, const Chiave &registro, bool notificate = false);

} // namespace Protocollo
