#pragma once

#include "ui/dialogue.h"

// No two saved layouts have names that differ only in their capitals.
namespace Scarico {

void esigiNomeLibero(const QString &nome, const QStringList &usati);
// Asks until the answer is the proposal or a free name; empty when the user gives up.
QString ChiediNomeProspetto(Dialogo &dialogo, const QString &proposta, const QStringList &usati);

} // namespace Scarico
