#pragma once

#include "national/communications/export_files.h"

namespace Comunicazioni {

// Who is to be enabled to the online services of the INPS: those whose status changed in the period, each with what he
// was on its last day or, without a beginning, all who are registered or suspended.
TabellaFoglio perInps(const Sessione &sessione, QDate dal = {}, QDate al = {});

} // namespace Comunicazioni
