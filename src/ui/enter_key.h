#pragma once

// What Enter does, in every window: it presses the button that is drawn blue, and nothing else. That is
// - the button that the user has reached with the keyboard, or that the window leads him to when he is done;
// - none while he is in a control with a use of its own for the key: a grid, a memo, a box that searches;
// - else the one that the window has named with setDefault, or the first on the right of its Pulsanti if that
//   reads Conferma, OK, Salva, Seleziona, Stampa, Anteprima or Esporta.
namespace TastoInvio {

void governa(QDialog *finestra); // disponi() does it
QPushButton *pulsante(const QWidget *finestra); // the blue one; nullptr when there is none
bool inRisalto(const QPushButton *candidato);

void proponi(QWidget *principale); // Pulsanti does it
// For one of those that writes many records without asking: only who goes there presses it.
void escludi(QPushButton *comando);
bool escluso(const QPushButton *comando);
// For one that the window gives the focus to when all is done: he may leave with Enter.
void accogli(QPushButton *uscita);
// For a control whose use of the key is not a signal that says so.
void lasciaA(QWidget *controllo);

} // namespace TastoInvio
