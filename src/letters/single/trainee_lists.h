#pragma once

#include "letters/engine/letter.h"

// The lists of a letter to a trainee: his supervisors and his titles of study, where the template has a place for them.
namespace ElenchiPraticante {

void scrivi(Lettera &lettera, const Sessione &sessione, int cdMatr);
QString revisore(const Record &iscritto, const QString &del); // the auditor's decree, in brackets; empty for others
QString tipoStudio(const QString &codice); // "Laurea in "

} // namespace ElenchiPraticante
