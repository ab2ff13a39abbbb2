#pragma once

#include "core/session.h"

// The partners of an associated practice or professional company, as a letter tells them.
namespace SociStudio {

enum Forma { Breve, Dettagliato }; // the long form says where each was born and lives

// One paragraph for each partner still there, the legal representatives first. With "investitori" only those who put in
// money, or only the others, under a heading.
QString elenco(const Sessione &sessione, int gruppo, Forma forma, std::optional<bool> investitori = {});
// " ROSSI ANNA VERDI UGO"
QString legaliRappresentanti(const Sessione &sessione, int gruppo);

} // namespace SociStudio
