#pragma once

#include "core/session.h"
#include "prints/data/print_query.h"

namespace Stampe {

// qPrat: what letters, certificates and lists show of a trainee.
QueryStampa SQLPrat(const Sessione &sessione);

} // namespace Stampe
