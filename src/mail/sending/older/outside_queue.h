#pragma once

#include "mail/sending/message/draft.h"

// The table PostaFax, from which a service outside the program sends.
namespace Spedizione::PostaFax {

// Writes the message into the list and moves the rows of the channels ("FEC") there: a row for each fax, one for all
// e-mail and one for all certified mail. Nothing is queued unless all pass their checks.
void accoda(const Coda &coda, const QString &canali, const Bozza &bozza, const QDateTime &emissione);

// This workstation's unsent rows that the user may see, with the columns of its list.
Condizione inCoda(const Sessione &sessione);
void elimina(const Sessione &sessione, const Condizione &quali = {});

} // namespace Spedizione::PostaFax
