#pragma once

#include "national/tax_registry/options.h"

namespace AnagrafeTributaria {

// Lines for the user, each with its line end.
struct Segnalazioni
{
    QString errori; // he decides whether to go on
    QString anomalie;
};

using Avanza = std::function<void(int percento)>; // throws to stop

// Fills the work table tmpAnaTri with one row for each membership that touches the year, of members and of companies;
// with none for a cancelling communication. Events that contradict one another are shown at once.
Segnalazioni seleziona(const Sessione &sessione, const Opzioni &opzioni, const Avanza &avanza = {});

} // namespace AnagrafeTributaria
