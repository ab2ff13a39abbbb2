#pragma once

#include "exchange/online/link/service.h"

namespace Sorvane {

// The register's key of the member to whom a row of the service's table Anagrafica belongs; nothing when he isn't in
// the register. The key that stands in it doesn't tell: a register that was put back gives it to somebody else. It
// counts where his name agrees, too, or a tax code of his. Else his present tax code finds him. The row holds at least
// these columns, as does a staged change.
inline const QString colonneProprietario = u"IDAnagrafica, CdMatr, CodiceFiscale, Cognome, Nome"_s;
std::optional<int> proprietario(Database &registro, const Record &anagrafica);

// Refuses what was sent under a tax code that is neither his present one nor one that he was published with.
void controllaCodiceFiscale(Database &registro, const Record &anagrafica);

// Gives every row the key of its member. One that is nobody's keeps its own until the register gives that to somebody:
// whoever is entered again later finds his row, and his password.
void riallineaChiavi(const Sessione &sessione, const clsSorvane &servizio);

} // namespace Sorvane
