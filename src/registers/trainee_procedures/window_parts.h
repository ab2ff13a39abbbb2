#pragma once

#include "core/editor.h"
#include "core/menu_bar.h"

// What several windows of the trainees' procedures have.
namespace PratichePrat {

inline const QString eseguita = u"Operazione correttamente eseguita"_s;

Scritta *valoreFisso(const QString &nome, const QString &testo = {}); // a fact beside its label
Comandi comandiModulo(const QString &uscita = u"esci"_s, const QString &testo = u"&Uscita!"_s); // confirmed once

} // namespace PratichePrat
