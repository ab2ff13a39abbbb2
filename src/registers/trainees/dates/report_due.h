#pragma once

#include "core/session.h"

// When a trainee's next report is due (dt_scadenza_relazione). An invalid date: none is.
namespace Tirocinio {

// Counted from a day: the start, or the end of the last period reported.
QDate ScadenzaRelazione(const Sessione &sessione, QDate dal);
// From his events. It is never after the stored end of the traineeship, so compute that first.
QDate ScadenzaRelazionePraticante(const Sessione &sessione, int cdMatr);
// Stores it and marks him for publication: in the transaction of every write of an event. Throws for an unknown key.
void AggiornaScadenzaRelazionePrat(const Sessione &sessione, int cdMatr);
// Stores it for all who are in practice. An error goes to the log.
void CalcolaScadenzaRelazione(const Sessione &sessione);

} // namespace Tirocinio
