#pragma once

#include "core/session.h"
#include "registers/common/status/status_engine.h"

namespace Stampe {

// The work table tmpStampaAlbo: who had one of the states on that day, with the event that gave it to him.
void creaStatoAllaData(const Sessione &sessione, const clsStatus::Situazione &situazione);

// The same, also stored as qIscrittiInData with the key as cd_matr. The register number counts in DORVALIS alone.
void SQLIscrittiInData(const Sessione &sessione, clsStatus::Situazione situazione);

} // namespace Stampe
