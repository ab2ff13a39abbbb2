#pragma once

#include "core/session.h"

// The log of what the operators did.
namespace Protocollo {

// Prints, daily registers and recoveries concern no single entry.
void registraAttivitaRGP(const Sessione &sessione, const QString &attivita);

Condizione sqlAttivita(const QString &operatore); // the newest first
// A notification that was to be viewed counts as viewed, and the reverse.
void invertiNotifica(Database &db, const Record &attivita);

} // namespace Protocollo
