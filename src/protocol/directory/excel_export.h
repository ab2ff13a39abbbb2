#pragma once

#include "platform/sheets/sheet_table.h"
#include "ui/dialogue.h"

namespace Excel {

// Asks where, writes a list of the directory there, and says that it is done.
void esporta(Dialogo &dialogo, const QString &proposto, const TabellaFoglio &tabella);

} // namespace Excel
