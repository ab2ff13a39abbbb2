#pragma once

#include "core/window.h"
#include "protocol/service/pickers.h"
#include "ui/choices.h"

// Choosing a party, for an entry and for a search.
namespace Protocollo {

inline const QString ricercaCorrispondente = u"frmProtRicCorrispondente"_s;

// The letters C, A, L, P as buttons with the name and their index; for a search also "Tutti", without a letter.
BarraScelte *sceltaClasse(const Sessione &sessione, const QString &nome, bool perRicerca);
CorrispondenteScelto scegliCorrispondente(Finestra &finestra, const QString &modo); // empty when he gave up

} // namespace Protocollo
