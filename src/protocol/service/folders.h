#pragma once

#include "core/session.h"
#include "protocol/service/entry_key.h"

// Where the files of the protocol lie, all under Scan. No path ends with a separator.
namespace Protocollo {

// Of a year's incoming and outgoing entries; made when it is missing.
QString ProtDir(const Sessione &sessione, int anno);
// IN-OUT/2026/2026-42, or IN-OUT/2003/2003-03-42-IN before the single numbering.
QString cartellaAllegati(const Sessione &sessione, const Chiave &chiave);
// The same for who goes through many entries, and knows whether theirs is a year of the single numbering.
QString cartellaAllegati(const Sessione &sessione, const Chiave &chiave, bool numerazioneUnica);
// What the names of an entry's page images begin with, folder included: 2026-00-42, INT2026-00-7.
QString CalcolaPercorso(const Sessione &sessione, const Chiave &chiave);

} // namespace Protocollo
