#pragma once

#include "platform/reports/report.h"
#include "prints/data/defaulters.h"

namespace Quote {

// The printed list of the members or trainees who still owe something. Summary and address are for members only.
Report elencoMorosi(const Sessione &sessione, SceltaMorosi scelta, bool soloRiepilogo = false,
                    bool conIndirizzo = false);

} // namespace Quote
