#pragma once

#include "core/session.h"

// Passwords and access codes that the program has to read again: mail accounts, connections to other databases. They
// are stored encrypted; the key lies in a file of its own beside the database folder, so that a copy of the database
// gives none of them away.
namespace Segreti {

QString proteggi(const Cartelle &cartelle, const QString &testo);
// What was stored before there was a protection comes back as it is. Throws when the key is not the one it was made
// with.
QString rivela(const Cartelle &cartelle, const QString &protetto);
// With the key lost the office must still get to where the secret is typed again: a notice, and an empty text.
QString rivelaOAvvisa(const Sessione &sessione, const QString &protetto, const QString &diChi);
bool protetto(const QString &memorizzato);

// Asks for the access code that guards a function. A code that nobody has set opens nothing.
bool chiediCodice(const Sessione &sessione, const Testuale &codice);
bool chiediUnCodice(const Sessione &sessione, std::initializer_list<Testuale> codici); // any of them will do

} // namespace Segreti
