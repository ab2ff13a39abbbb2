#pragma once

#include "fees/reminders/reminder_data.h"
#include "platform/documents/word_document.h"

namespace Quote {

// Writes all the letters into one document of the temporary folder or, unless the merge is automatic, the main document
// linked to a workbook of the data. Returns its path.
QString unisciSolleciti(const Sessione &sessione, DocumentoWord principale, const DatiSolleciti &dati, bool automatica);

} // namespace Quote
