#pragma once

#include "core/session.h"
#include "exchange/trainee_unload/boxes.h"
#include "exchange/unload/unload.h"

namespace Scarico::Prat {

inline const QString nomeTabella = u"Praticanti"_s;

// Refuses an edition that has no unload of trainees.
void esigiEdizionePrevista(const Edizione &edizione);

// Writes the chosen groups of the trainees in this workstation's selection, by name; see esegui().
std::optional<QStringList> scaricaPraticanti(const Sessione &sessione, const Caselle &caselle,
                                             const Destinazione &destinazione, const Progresso &progresso = {});

} // namespace Scarico::Prat
