#pragma once

#include "core/session.h"
#include "prints/data/print_query.h"

// Where people live, work and want their mail.
namespace Stampe {

// qIndProf: a member's residence and office, with telephones and faxes.
QueryStampa SQLIndProf();
// qCorrProf and qCorrispPraticante: the postal address.
QueryStampa SQLCorrProf();
QueryStampa SQLCorrispPraticante();
// qAltroRecapitoPrimoC, ...P: the first of a person's other addresses.
QueryStampa SQLAltroRecapitoPrimo(QStringView classe = u"C");

// qAssoc2: the practice a member belongs to; of several the latest. Not one that had ceased by that day.
QueryStampa SQLAssociatiProf(const Sessione &sessione, QDate giorno, bool codiciComeTesto = false);

} // namespace Stampe
