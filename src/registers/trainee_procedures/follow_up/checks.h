#pragma once

#include "core/session.h"
#include "platform/database/table_rows.h"
#include "platform/reports/report.h"

// The order's checks that a trainee really does his practice.
namespace ControlliPrat {

const std::vector<std::pair<QString, QString>> &modalita(); // captions and their columns
QString modalitaDi(const Record &controllo); // the column; empty when none is set
QString testoModalita(const Record &controllo);
QString testoEsito(const Record &controllo);

RigheTabella righe(const Sessione &sessione, int cdMatr);
qint64 aggiungi(const Sessione &sessione, int cdMatr, QVariantMap valori); // as his number 1

Report delPraticante(const Sessione &sessione, int cdMatr);
Report delPeriodo(const Sessione &sessione, QDate dal, QDate al, bool perData); // a missing day is no limit

} // namespace ControlliPrat
