#pragma once

#include "core/session.h"

namespace Quote {

// Names the open dues of the years after somebody has left. A yearly run may have charged him before the council
// decided; he would be a defaulter for it.
void avvisaQuoteSuccessive(const Sessione &sessione, const QString &classe, int cdMatr, QDate uscita);

} // namespace Quote
