#pragma once

#include "letters/engine/letter.h"

namespace StampeMultiple {

// How many members the council has registered, cancelled and let go on that day.
Lettera riepilogoDelibera(const Sessione &sessione, QDate giorno);

} // namespace StampeMultiple
