#pragma once

#include "core/session.h"

namespace Stampe {

// The columns that say what of a row may be shown: AutPcyEmail, AutPcyFoto ...
QStringList colonneConsenso();

// Takes from a work table what the profile (Consensi::Profilo, or one of tb_privacy) does not let out: contacts become
// Null, their flags 0. Consents count for members alone, found by qProfessionista_cd_matr. The postal address stays: a
// layout prints it only when the flag of the address it repeats is 1. After a failure the table is gone.
void OscuraDatiPrivacy(const Sessione &sessione, const QString &tabella, int profilo, QStringView classe);

// A column of a blanked qStampa, in SQL, for a file that goes out without a layout: what the blanking leaves of an
// address or a mailbox (the postal address, the hamlet, the second e-mail) is Null without the flag for it.
QString seConsentita(const QString &colonna);

} // namespace Stampe
