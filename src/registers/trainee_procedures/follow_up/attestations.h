#pragma once

#include "core/session.h"

// The attestations that a trainee hands in for each period of his practice: events of type RE.
namespace AttestatiPrat {

const std::vector<std::pair<QString, QString>> &giudizi(); // captions and what is stored
bool modificabile(const Record &evento); // of a period at a professional's office or at a firm

// Columns of status_praticante, for a new event or the one of that row; his next due date follows.
void salva(const Sessione &sessione, int cdMatr, qint64 riga, const QVariantMap &valori);
std::optional<Record> ultimo(Database &db, int cdMatr); // with the motive's text

} // namespace AttestatiPrat
