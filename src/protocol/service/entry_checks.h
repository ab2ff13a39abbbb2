#pragma once

#include "protocol/service/entry.h"
#include "protocol/service/register_days.h"

// What an entry must satisfy. These refuse by throwing and some ask, so they come before the save.
namespace Protocollo {

// With ProtocolloInformatico 2 nobody can type the date of a new entry: it follows the clock until the entry is saved.
void seguiOrologio(const Sessione &sessione, Voce &voce, const Regime &regime);

bool conUnita(const Sessione &sessione, QDate data); // entries of that day belong to an organisational unit
Condizione sqlUnitaOperatore(const Sessione &sessione); // name and key of those that the user may use

void ControllaDataProtocollo(const Sessione &sessione, const Voce &voce, const Regime &regime);
void ControllaVoce(const Sessione &sessione, const Voce &voce, const Regime &regime);
// The same for the data that many parties will share.
void ControllaVoceMultipla(const Sessione &sessione, const Voce &voce, const Regime &regime);

} // namespace Protocollo
