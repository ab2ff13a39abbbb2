#pragma once

#include "core/session.h"
#include "prints/data/print_query.h"

namespace Stampe {

// qProfessionista: what letters and lists show of a member, with the columns of the edition. A list has no
// AlboPrimaIscrProfCal.
enum class Uso { Lettera, Elenco };
QueryStampa SQLProfessionista(const Sessione &sessione, Uso uso = Uso::Lettera);

// What only this edition has, between the common columns of the row.
CampiStampa campiEdizione(const Edizione &edizione, Uso uso);

} // namespace Stampe
