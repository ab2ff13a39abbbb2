#pragma once

#include "core/session.h"

// Where the file BackupAutomatico.txt lies beside the database folder, the first start of a day copies the database.
void copiaDelGiorno(const Sessione &sessione);
