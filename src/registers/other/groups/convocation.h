#pragma once

#include "letters/engine/letter.h"

namespace Gruppi {

inline const QString formaOra = u"HH.mm"_s;

// The letter that convenes a meeting. What the template or the register lacks stays as the template has it.
Lettera convocazione(const Sessione &sessione, int gruppo, const QDateTime &quando, const QString &ordineDelGiorno);

} // namespace Gruppi
