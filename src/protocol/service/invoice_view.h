#pragma once

#include "core/session.h"

namespace Protocollo {

// An electronic invoice, signed or not, as an HTML file for people to read, by the published style sheet in the
// database folder, or by our own where that is not installed. Empty for any other file.
QString AllegatoFatturaPA(const Sessione &sessione, const QString &percorso);

} // namespace Protocollo
