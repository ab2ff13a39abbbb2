#pragma once

#include "protocol/service/entry.h"
#include "protocol/service/register_days.h"

// The rows of an entry, for who saves one: all of these run inside his transaction.
namespace Protocollo {

// Both refuse a day that the register doesn't take; the first also an origin that it has, unless the user knows.
void inserisciRighe(const Sessione &sessione, const Voce &voce, const Regime &regime);
void aggiornaRighe(const Sessione &sessione, const Voce &prima, const Voce &dopo, // only what differs
                   const Regime &regime);
void scriviSviluppoLista(Database &db, const Voce &voce);
// Those who take part in the workflows of its topics, and have a right on its unit, get it to view.
void notificaWorkflow(const Sessione &sessione, const Chiave &chiave);
// False when the day is in no session of the exam, or the trainee has not applied for it.
bool AggiornaEsameAbilitazione(Database &db, QDate data, const Corrispondente &praticante);

} // namespace Protocollo
