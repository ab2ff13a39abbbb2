#pragma once

#include "core/session.h"

// What time does to the members: suspensions and council offices begin and end by themselves, cancellations take effect
// on their day.
namespace Scadenze {

// All that has come due since the office did this last, marked for publication and for the national register, with a
// line about each: once a day, by whichever program is the first. Nothing when it is done.
QStringList nuovoGiorno(const Sessione &sessione);

} // namespace Scadenze
