#pragma once

#include "core/session.h"

namespace Stampe {

// A report for one person (DUV_C_..., DUV_P_...), made by the report printer while this program waits: into the PDF
// file, else onto the default printer or the screen. Further lines for the variables file can be given. False when the
// report did not come out: the user has been told why.
bool GeneraPdfReport(const Sessione &sessione, const QString &classe, int chiave, const QString &report,
                     const QString &pdf, bool stampaSubito = false, const QString &altreVariabili = {});

} // namespace Stampe
