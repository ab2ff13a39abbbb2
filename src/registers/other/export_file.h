#pragma once

#include "ui/dialogue.h"

// The two ways in which these registers ask where to export, write, and say that it is done.
namespace AltriRegistri {

using Esportazione = std::function<void(const QString &percorso)>;

// From the button of a list. The name that the user chose is the next proposal.
void esportaElenco(Dialogo &dialogo, QString &proposta, const Esportazione &scrivi);
// From the menu "Strumenti".
void esportaDaMenu(Dialogo &dialogo, const QString &proposta, const Esportazione &scrivi);

} // namespace AltriRegistri
