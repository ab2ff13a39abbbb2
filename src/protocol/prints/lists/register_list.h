#pragma once

#include "platform/reports/report.h"
#include "protocol/prints/lists/selection.h"

namespace Protocollo {

// Builds the work table ProtInOut, a row for each entry and party, and returns the subtitle that describes it. A list
// stands for the members that it had; without any, for itself.
QString PreparaProtInOut(const Sessione &sessione, const SelezioneStampa &selezione);

struct ElencoDaStampare
{
    Report report;
    QString Sottotitolo;
};
// The same, with the report over it: the list, or a label for each row.
ElencoDaStampare preparaElenco(const Sessione &sessione, const SelezioneStampa &selezione, bool etichette);

} // namespace Protocollo
