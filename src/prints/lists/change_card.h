#pragma once

#include "platform/database/database.h"

// A change card: the whole record of a member, beside what happened to him.
namespace Variazioni {

enum class TipoScheda { Iscrizione = 1, Recapito, Sospensione, Cancellazione };

// The names of its 34 fields.
const QStringList &campiScheda();

// From his row of ragioniere with the event's giorno and elenco (its register), and for a suspension, its end or a
// cancellation also motivo and dt_dec_canc. No value holds a TAB or a line break.
QStringList scheda_rag(Database &db, TipoScheda tipo, const Record &evento);

} // namespace Variazioni
