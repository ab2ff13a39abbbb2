#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

// The stamps and signature devices that members have been given, or have handed back.
namespace Timbri {

// One member's rows, each with riga and descrizione.
Condizione elenco(const Sessione &sessione, int cdMatr);

// Some editions tell the stamp of law 818 from the ordinary one; the others number their stamps.
bool numerati(const Edizione &edizione);

enum class Ordine { Nome, Iscrizione, Numero, Data };
QString nomeReport(Ordine ordine);
// Stores those that were delivered and not handed back since as qSigilli, for that report.
void prepara(const Sessione &sessione, Report &report, Ordine ordine);

} // namespace Timbri
