#pragma once

struct Sessione;

// What the main window does that is not a window of its own.
namespace Strumenti {

void esci(const Sessione &sessione, QWidget *principale);
void spedizione(const Sessione &sessione, QWidget *principale);
// The utility that saves, restores and compacts the database needs it for itself: this program ends.
void utilitaDatabase(const Sessione &sessione, QWidget *principale);
void controllaAggiornamenti(const Sessione &sessione, QWidget *principale);

} // namespace Strumenti
