#pragma once

#include "core/session.h"

// A trainee's row and his stays name his supervisor by class (C member, S external person) and key. Beside these they
// keep copies of what the supervisor's own record says, which files and letters use.
namespace CopieProfessionista {

// Who he is: call it inside the transaction that changes his name, number or section. Without a key for all at once.
void aggiorna(Database &db, QStringView classe, int chiave = 0);

// His office, by its columns in praticante. With the one that he had, only what has changed: the address whole, the
// telephone. Returns how many got it.
int aggiornaStudio(const Sessione &sessione, QStringView classe, int chiave, QVariantMap studio,
                   const QVariantMap &prima = {});

// The same for a member whose row has changed: as it was, and as it is now.
int aggiornaStudio(const Sessione &sessione, const Record &prima, const Record &dopo);

} // namespace CopieProfessionista
