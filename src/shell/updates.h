#pragma once

#include "core/session.h"

#include <QVersionNumber>

// New versions of the program: first from the shared folder of the installation, then from the maker's site. Where
// neither is configured nothing is asked. Every program is started only after its signature was verified.
namespace Aggiornamenti {

// True when an update has taken over and the program has to end.
bool controllaAllAvvio(const Sessione &sessione);
// The same for the site alone. Who asks for it himself is also told when there is nothing new.
bool controllaSito(const Sessione &sessione, const QString &senzaNovita = {});
// For a register that only a newer program opens: it says where to find one.
bool cercaPerRegistro(const QString &percorso, const QString &programma, const Cartelle &installazione,
                      Dialogo &dialogo);

// The version in the line of a ReadMe that contains "Vers."; null when there is none.
QVersionNumber versioneDichiarata(const QString &readMe);

// Where what controllaSito has downloaded and verified waits until this program has closed the register; else empty.
QString cartellaScaricato();
// Installs it, if there is anything, and starts the office program again.
void installaScaricato(Dialogo &dialogo, const QString &database, const QString &programma);
// Runs the update program in this folder on a register that nobody here has open, until its window is closed.
void aggiornaRegistro(const QString &brunnak, const QString &database, const QString &programma);

} // namespace Aggiornamenti
