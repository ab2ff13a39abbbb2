#pragma once

#include "letters/letters.h"

// What all letters say of the college itself.
namespace CampiEnte {

void scriviIntestazione(Lettera &lettera, const Sessione &sessione);

QString titoloFirmatario(Firma firma); // "IL PRESIDENTE"
// "(DOTT. ANNA ROSSI)"; empty when the college has no such officer.
QString nomeFirmatario(const Sessione &sessione, Firma firma);
void scriviFirma(Lettera &lettera, const Sessione &sessione, Firma firma);

} // namespace CampiEnte
