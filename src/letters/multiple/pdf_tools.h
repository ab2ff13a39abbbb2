#pragma once

#include "letters/multiple/merge_rows.h"
#include "protocol/automatic/outgoing_documents.h"

// Other ways to one PDF for each person.
namespace StampeMultiple {

// From a report of the office. Who fails is left out, unless the user stops there.
Protocollo::DocumentiInUscita pdfDaReport(const Sessione &sessione, const QString &report, const Lotto &lotto);
// From any template and a workbook whose rows name members, as those of the unload and of the fee reminders do; nothing
// is made unless all of them are found.
Protocollo::DocumentiInUscita pdfDaFoglio(const Sessione &sessione, const QString &modello, const QString &cartella);

} // namespace StampeMultiple
