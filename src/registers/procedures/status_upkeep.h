#pragma once

#include "core/session.h"

// What time does to the members: suspensions and council offices begin and end by themselves, cancellations take effect
// on their day.
namespace Scadenze {

// All that has come due since the office did this last, marked for publication and for the national register, with a
// line about each: once a day, by whichever program is the first. Nothing when it is done.
QStringList nuovoGiorno(const Sessione &sessione);

// A workstation whose clock is wrong would write another day's states for the whole office: that is an error. False in
// the minutes around midnight when only one of the two clocks has the new day.
bool oggiAncheSulServer(const Database &db, const QDateTime &adesso);

} // namespace Scadenze
