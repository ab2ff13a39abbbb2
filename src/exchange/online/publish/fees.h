#pragma once

#include "exchange/online/publish/pass.h"

namespace Sorvane {

// The dues of one person as the rows that he can pay online, all or none. Returns what looked wrong, a line each.
QString PubblicaQuote(Giro &giro, const QString &classe, int cdMatr, int IdAnagrafica);

} // namespace Sorvane
