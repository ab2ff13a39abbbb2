#pragma once

#include "ui/dialogue.h"
#include "update/work.h"

namespace Aggiornamento {

// The changes of data that follow those of the schema, each with its line in the log.
void EseguiModificheDati(const Lavoro &lavoro, Dialogo &dialogo);

} // namespace Aggiornamento
