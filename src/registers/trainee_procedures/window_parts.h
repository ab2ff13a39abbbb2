#pragma once

#include "core/editor.h"

// What several windows of the trainees' procedures have.
namespace PratichePrat {

inline const QString eseguita = u"Operazione correttamente eseguita"_s;

Scritta *valoreFisso(const QString &nome, const QString &testo = {}); // a fact beside its label
Comandi comandiModulo(const QString &uscita = u"esci"_s, const QString &testo = u"&Uscita!"_s); // confirmed once
QMenuBar *barraMenu(Finestra &finestra); // once it is laid out

// A menu entry that leads to a window: disabled while there is none, or no right to open it.
QAction *voceMenu(Finestra &finestra, QMenu *menu, const QString &nome, const QString &testo, const QString &verso,
                  const std::function<void()> &azione);

} // namespace PratichePrat
