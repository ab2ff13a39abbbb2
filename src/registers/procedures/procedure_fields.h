#pragma once

#include "core/session.h"
#include "ui/fields.h"
#include "ui/layout.h"

// What several windows of the procedures show.

// Surname, name and registration number of the member a window works on.
Elemento intestazioneMembro(const Sessione &sessione, int cdMatr);

// The sections of the register, with their names where each is a register of its own; an empty list in editions that
// keep none.
CampoLista *listaSezioni(const Sessione &sessione);
QString nomeRegistro(const Sessione &sessione, bool elencoSpeciale);
