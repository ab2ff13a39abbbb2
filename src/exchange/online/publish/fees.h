#pragma once

#include "exchange/online/publish/pass.h"

namespace Sorvane {

struct PersonaRemota
{
    int cdMatr = 0;
    int IdAnagrafica = 0;
};

// The dues of several people as the rows that they can pay online, all or none. Returns for each what looked wrong, a
// line each.
std::vector<QString> PubblicaQuote(Giro &giro, const QString &classe, const std::vector<PersonaRemota> &persone);

} // namespace Sorvane
