#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

// What leaves the office of an exam: the candidates who have sent their request.
namespace Esami {

// Writes the sheet Partecipanti; refuses when there is nobody.
void EsportaEsamePartecipanti(Database &db, int esame, const QString &file);
// The list for the ministry, of one commission or of all.
Report perMinistero(const Sessione &sessione, int esame, const QString &commissione);

} // namespace Esami
