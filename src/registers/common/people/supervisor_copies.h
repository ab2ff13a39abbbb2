#pragma once

#include "core/session.h"

// A trainee's row and his stays name his supervisor by class (C member, S external person) and key. Beside these they
// keep copies of what the supervisor's own record says, which files and letters use.
namespace CopieProfessionista {

// Who he is: call it inside the transaction that changes his name, number or section. Without a key for all at once.
void aggiorna(Database &db, QStringView classe, int chiave = 0);

// The columns of his office that have changed, by their names in praticante. Returns how many trainees he has.
int aggiornaStudio(const Sessione &sessione, QStringView classe, int chiave, QVariantMap studio);

} // namespace CopieProfessionista
