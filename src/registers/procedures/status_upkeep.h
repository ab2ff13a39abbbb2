#pragma once

#include "core/session.h"

// What time does to a member's status: suspensions begin and end by themselves, cancellations take effect on their day.
namespace Scadenze {

// Each marks the members concerned for publication and for the national register, and returns a line about each.
QStringList coerenza(const Sessione &sessione); // whose status has changed although nobody saved an event
QStringList sospensioni(const Sessione &sessione); // that begin or end today
QStringList cancellazioni(const Sessione &sessione);

} // namespace Scadenze
