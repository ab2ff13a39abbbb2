#pragma once

#include "core/session.h"
#include "protocol/service/entry_key.h"

// What was changed in an entry, and who did what. Without an operator it is the user at the desk.
namespace Protocollo {

// The electronic register is in force: activities are logged, attachments get a fingerprint file.
bool informatico(const Sessione &sessione);

void RegProtModifica(const Sessione &sessione, const Chiave &chiave, const QString &modifica,
                     const QString &utente = {});
// What concerns no entry has a key with nothing but a kind. An operator is notified of an entry only once.
void RegProtAttivita(const Sessione &sessione, const Chiave &chiave, const QString &attivita,
                     const QString &utente = {}, bool flNotifica = false);

} // namespace Protocollo
