#pragma once

#include "core/session.h"

// The text file that asks for many criminal-record certificates at once (EsportaCasellario), for the members (class C)
// or trainees (P) that this workstation has chosen. The services CERPA and CCG take the same file.
namespace Casellario {

// For the choice of the file, whichever of the two it is meant for.
inline const QString titoloSalvataggio = u"Salva con nome - Tracciato della Certificazione Massiva CERPA"_s;

// Those whose data are incomplete, or whose birthplace the user wants checked and nobody knows, go to a second file
// beside it, NAME_Err.txt. False when nobody was chosen.
bool esporta(const Sessione &sessione, const QString &percorso, QStringView classe);

} // namespace Casellario
