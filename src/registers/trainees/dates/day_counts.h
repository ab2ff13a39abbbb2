#pragma once

#include "core/edition.h"

// How long a traineeship lasts, and how its days are counted.
namespace Tirocinio {

// Its length in years by kind: P (or a blank) at a professional's office, A at a firm, B the route of section B. Not
// "proprio": that of the other of the two main kinds.
double FattorePrat(const Edizione &edizione, QStringView tipo, bool proprio = true);

// "25/12/2025 - Festività", "28/12/2025 - Domenica"; empty for a working day. Saturdays are working days.
QString VerificaFestivo(QDate giorno);

// Every month counts thirty days.
int GiorniCommerciali(QDate dal, QDate al);
QDate AggiungiGiorniCommerciali(int giorni, QDate data); // a day that February lacks becomes its last

} // namespace Tirocinio
