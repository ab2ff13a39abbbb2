#pragma once

#include "protocol/prints/emergency/emergency_sheet.h"

namespace Protocollo {

struct Recupero
{
    QString esito;
    QString problemi; // one on each line
};

// Registers all the rows, which leggiEmergenza has put in order, or none. They take the next numbers; when they are
// older than the register's last entry and the user agrees, their own. Those who find their day closed or their number
// taken are registered today.
Recupero recuperaEmergenza(const Sessione &sessione, const std::vector<RigaEmergenza> &righe);

} // namespace Protocollo
