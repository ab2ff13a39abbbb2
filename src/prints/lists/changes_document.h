#pragma once

#include "prints/lists/changes.h"

namespace Variazioni {

// Writes into the folder the list (from varia.doc), the cards (from varia2.doc; none without events) and their data,
// DatiVariazioni. Returns the documents for the user.
QStringList scriviDocumenti(const Sessione &sessione, const Richiesta &richiesta, const QString &cartella);

} // namespace Variazioni
