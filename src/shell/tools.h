#pragma once

#include "core/session.h"
#include "platform/process/program.h"

// What the main window does that is not a window of its own.
namespace Strumenti {

void esci(const Sessione &sessione, QWidget *principale);
void spedizione(const Sessione &sessione, QWidget *principale);
// The utility that saves, restores and compacts the database needs it for itself: this program ends.
void utilitaDatabase(const Sessione &sessione, QWidget *principale);
Programma utilitaPer(const Cartelle &cartelle, const QString &database, const QString &edizione,
                     const QString &postazione);
void controllaAggiornamenti(const Sessione &sessione, QWidget *principale);

} // namespace Strumenti
