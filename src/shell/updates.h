#pragma once

#include "core/session.h"

#include <QVersionNumber>

// New versions of the program: first from the shared folder of the installation, then from the maker's site. Where
// neither is configured nothing is asked. Every program is started only after its signature was verified.
namespace Aggiornamenti {

// True when an update has taken over and the program has to end.
bool controllaAllAvvio(const Sessione &sessione);
// The same for the site alone, at the user's wish: tells him also when there is nothing new.
bool controllaSito(const Sessione &sessione, bool ancheSenzaNovita);

// The version in the line of a ReadMe that contains "Vers."; null when there is none.
QVersionNumber versioneDichiarata(const QString &readMe);
// Opens the update window on what controllaSito has downloaded, if anything. The register must be closed by now.
void installaScaricato(Dialogo &dialogo);

} // namespace Aggiornamenti
