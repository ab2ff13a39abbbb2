#pragma once

#include "core/session.h"
#include "platform/preservation/manifest.h"

// Handing the daily registers to the preservation service, oldest first. These ask, so no transaction may be open.
namespace Protocollo {

// Writes and validates the manifest, packs it with the file and sends both. Returns the package's identifier.
QString CreaPdV_RegistroGiornaliero(const Sessione &sessione, int id_rgp, const QString &PdfPath,
                                    const QString &XMLPath,
                                    Conservazione::Versione versione = Conservazione::Versione::V106);

// Refuses unless the register of that day is the next one to be sent.
void controllaTurnoInvio(Database &db, QDate giorno);
// False when the package was not made or not taken; the user has then been told why.
bool InviaRGP(const Sessione &sessione, QDate giorno);
// For a package that the service has taken without the program learning of it.
void aggiornaVersamento(Database &db, int id_rgp, const QString &IdPdV);

} // namespace Protocollo
