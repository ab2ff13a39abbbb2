#pragma once

#include "update/work.h"

namespace Aggiornamento {

// Gives the register the tables, fields, indexes and relations that the reference database describes, and removes the
// fields that it lists. What it doesn't name is not touched.
void allineaSchema(const Lavoro &lavoro);

// Replaces the long field names of early versions. False when there is no such table.
bool AccorciaNomiCampi(const Lavoro &lavoro, const QString &tabella);

} // namespace Aggiornamento
