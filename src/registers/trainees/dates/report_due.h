#pragma once

#include "core/session.h"

// When a trainee's next report is due (dt_scadenza_relazione). An invalid date: none is.
namespace Tirocinio {

// From his events. It is never after the stored end of the traineeship, so compute that first.
QDate ScadenzaRelazionePraticante(const Sessione &sessione, int cdMatr);
// All that he owes in two years without a pause, for who tells him at the start.
std::vector<QDate> scadenzeDelBiennio(const Sessione &sessione, int cdMatr);
// Stores it and marks him for publication: in the transaction of every write of an event. Throws for an unknown key.
void AggiornaScadenzaRelazionePrat(const Sessione &sessione, int cdMatr);
// Stores it for all who are in practice.
void ricalcolaScadenze(const Sessione &sessione);
// The same before the reminders; in LUMERADO the dates stay. An error goes to the log.
void CalcolaScadenzaRelazione(const Sessione &sessione);

} // namespace Tirocinio
