#pragma once

#include "core/session.h"

// The council's decision on a trainee's application, given by its row. Each is one transaction, and refuses an
// application that somebody else has decided meanwhile.
namespace DomandePrat {

// The register number becomes his key, in every table.
void DeliberaIscrizione(const Sessione &sessione, qint64 riga, int numero, QDate delibera, QDate decorrenza);
void DeliberaAccessoEsame(const Sessione &sessione, qint64 riga); // he keeps his negative key
void DeliberaCancellazione(const Sessione &sessione, qint64 riga, QDate delibera, QDate decorrenza);

} // namespace DomandePrat
