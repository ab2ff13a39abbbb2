#pragma once

#include "exchange/online/link/service.h"

namespace Sorvane {

// What waits on either side, a line for each kind: "3 anagrafiche da scaricare dal Web". Empty when nothing does.
QString avvisoSorvane(const Sessione &sessione, const clsSorvane &servizio);
// The same for the main window, which can't wait: a server that hasn't answered within three seconds is refused like
// one that can't be reached. Nothing when the office doesn't use the service.
std::optional<QString> ControllaSorvane(const Sessione &sessione);

// Refuses the deletion of a company (T), a practice (S) or a group (G) that is published, or may be.
void ControllaSorvaneSoggetto(const Sessione &sessione, const QString &CodTipoSoggetto, int IdAlbo);
void controllaStudio(const Sessione &sessione, int gruppo); // a row of associati, of whichever kind

} // namespace Sorvane
