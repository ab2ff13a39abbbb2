#pragma once

#include "core/session.h"

namespace Stampe {

// A work table of the print database, made anew, with rows that the program has computed. The register stays unlocked.
void creaTabellaCon(const Sessione &sessione, const QString &nome, const std::vector<QVariantMap> &righe);

} // namespace Stampe
