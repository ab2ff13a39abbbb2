#pragma once

#include "protocol/service/parties.h"

// Who wrote to the office before he was registered stands in the protocol as a correspondent. These give his entries
// to the member or trainee with the same tax code. They ask, so no transaction may be open.
namespace Protocollo {

// For one person, of type A or P; a year or a number of 0 means all. With a log nothing is asked or shown. Returns how
// many entries changed.
int AggiornaProtAlboDaCorrispondenti(const Sessione &sessione, const Corrispondente &persona, const QString &codfisc,
                                     int AnnoProt = 0, int IdProt = 0, QTextStream *diario = nullptr);
// For everybody. Returns the path of the log.
QString AggiornaProtAlboDaCorrispondentiTutti(const Sessione &sessione);

} // namespace Protocollo
