#pragma once

#include "exchange/exports/national_export.h"

// The sheets, still without persons. The receiver reads names and texts letter for letter, slips included.
namespace RaviUnico {

Scarico::Piano anagrafiche(const Sessione &sessione, const Richiesta &richiesta);
Scarico::Piano titoliDiStudio(const Richiesta &richiesta);
// Of members alone.
Scarico::Piano iscrizioni(const Richiesta &richiesta);
Scarico::Piano altreAbilitazioni(const Richiesta &richiesta);

} // namespace RaviUnico
