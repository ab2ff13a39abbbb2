#pragma once

#include "core/session.h"
#include "protocol/service/entry_key.h"

// Conditions on the table of a register, under its own name.
namespace Protocollo {

// The entry has a topic that meets a condition on prot_contenuti.
Condizione conArgomento(const Chiave &registro, const Condizione &quale);
// What keeps the user at the desk from entries, to append to a WHERE; empty when nothing does.
Condizione limitiDi(const Sessione &sessione, const Chiave &registro);
// He may read the entry. One of a workflow that isn't his he may read once he was notified of it.
Condizione vociVisibili(const Sessione &sessione, const Chiave &registro);
bool puoCambiare(const Sessione &sessione, const Chiave &chiave); // being notified is not enough
// He was notified of it; "S" he has still to view it, "L" he has.
Condizione vociNotificate(const Sessione &sessione, const Chiave &registro,
                          const QVariantList &stati = {u"S"_s, u"L"_s});
// Operators are notified of this register's entries: by the workflows, or one by one.
bool conNotifiche(const Sessione &sessione, const QString &tipo);
int quanteDaVisionare(const Sessione &sessione, const QString &tipo);

} // namespace Protocollo
