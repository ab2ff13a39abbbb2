#pragma once

#include "platform/database/long_wait.h"

// How a program with windows shows an AttesaLunga. It can't draw one itself while it is inside the engine: it starts a
// second copy of itself, which shows that window and nothing else.
namespace FinestraDiAttesa {

AttesaLunga::Spia apri(const QString &motivo, bool fermabile);
// In that second copy: shows the window and ends the program. Returns at once in any other.
void mostraSeChiesta();

} // namespace FinestraDiAttesa
