#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

// The layouts that an office has for the people of a list (kinds C and P), or for one person (DUV_C and DUV_P).
namespace StampeUtente {

// Their file names, each once: those of the print folder, then those beside the database.
QStringList elenco(const Cartelle &cartelle, const QString &tipo);

// One of kind C or P for the people that this workstation has chosen, and how they were found: the layout has that as
// its formula Ricerca. Refuses without anybody.
Report prepara(const Sessione &sessione, const QString &tipo, const QString &file, int profilo,
               const QString &ricerca = {});

} // namespace StampeUtente
