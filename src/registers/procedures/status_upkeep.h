#pragma once

#include "core/session.h"

// What time does to the members: suspensions and council offices begin and end by themselves, cancellations take effect
// on their day.
namespace Scadenze {

// Marks whose status has changed although nobody saved an event, for publication and for the national register. Returns
// a line about each.
QStringList coerenza(const Sessione &sessione);
// All that has come due since the office did this last, with a line about each: once a day, by whichever program is the
// first. Nothing when it is done.
QStringList nuovoGiorno(const Sessione &sessione);

} // namespace Scadenze
