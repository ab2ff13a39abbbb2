#pragma once

#include "exchange/unload/members/boxes.h"
#include "exchange/unload/unload.h"
#include "registers/common/people/consents.h"

namespace Scarico {

struct Richiesta
{
    Caselle caselle;
    int profilo = Consensi::TuttiIDati; // a code of Consensi::profili
    bool elencoSpeciale = false;
};

// Refuses an edition that has no unload.
void esigiEdizionePrevista(const Edizione &edizione);

// The chosen groups of the members in this workstation's selection, without what the profile does not let out.
Piano pianoIscritti(const Sessione &sessione, const Richiesta &richiesta);
// Writes them; see esegui().
std::optional<QStringList> scaricaIscritti(const Sessione &sessione, const Richiesta &richiesta,
                                           const Destinazione &destinazione, const Progresso &progresso = {});

} // namespace Scarico
