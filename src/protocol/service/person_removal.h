#pragma once

#include "core/session.h"

// Deleting somebody's record. Whom the protocol, a due or a payment names stays: they know him only by his key, and
// would lose his name.
namespace Anagrafiche {

void esigiEliminabile(Database &db, QStringView classe, int chiave);
// With all that is his: documents, photo, further addresses, titles... Commits the transaction.
void elimina(const Sessione &sessione, Transazione &transazione, QStringView classe, int chiave);

} // namespace Anagrafiche
