#pragma once

#include "core/session.h"

namespace Corrispondenti {

// Copies the address book of customer VEK's accounting database into the correspondents, key for key, all or nothing.
// Returns the report for the user.
QString ImportaQuastrelWinTop(const Sessione &sessione);

} // namespace Corrispondenti
