#pragma once

#include "core/session.h"
#include "national/communications/survey_events.h"
#include "platform/reports/report.h"

namespace Rilevazione {

std::pair<QDate, QDate> trimestre(int anno, int numero); // invalid days when there is no such quarter

// Fills the work table tmpRSO: a row for each event that counts, and one for each category that has none.
void elabora(const Sessione &sessione, const Opzioni &opzioni);
void intesta(Report &report, const Sessione &sessione, const Opzioni &opzioni); // StampaRSO.rpt

} // namespace Rilevazione
