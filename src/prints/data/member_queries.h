#pragma once

#include "core/session.h"

// What letters say of one member, under the names that their templates use. Of several rows the latest is the first.
namespace Stampe {

Condizione SQLIscrizioneProf(int cdMatr);
Condizione SQLCancellazioneProf(int cdMatr);
Condizione SQLSospensioneProf(int cdMatr);
Condizione SQLRevocheSospensioneProf(int cdMatr);

// His applications, with the order that he comes from or goes to.
Condizione SQLDomandaIscrizioneProf(const Edizione &edizione, int cdMatr);
Condizione SQLDomandaCancellazioneProf(const Edizione &edizione, int cdMatr);

Condizione SQLTesseriniProf(int cdMatr);
Condizione SQLAttivitaSpecificheProf(int cdMatr);
Condizione SQLAbilitazioneProfessionista(int cdMatr);

} // namespace Stampe
