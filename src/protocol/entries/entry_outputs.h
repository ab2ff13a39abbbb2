#pragma once

#include "platform/reports/report.h"
#include "protocol/service/entry.h"
#include "protocol/service/print_query.h"

// What leaves the register for others: an entry's receipt, label and message, and the export of a list of entries.
namespace Protocollo {

VociDaStampare soloLaVoce(const Voce &voce);
Report ricevutaDi(const Sessione &sessione, const Voce &voce);
bool etichetteDirette(const Sessione &sessione); // this workstation prints the label of one entry
// Opens a message for its party, with its number and attachments, in the desk's mail program.
void preparaEmail(const Sessione &sessione, const Voce &voce);

inline const QString fileEsportazione = u"EsportaProtocollo.xls"_s;
// Writes that workbook into the folder, with copies of the attachments. The rows are those of sqlElenco or sqlRicerca.
// Returns its path.
QString esportaVoci(const Sessione &sessione, const QString &tipo, const std::vector<Record> &voci,
                    const QString &cartella);

} // namespace Protocollo
