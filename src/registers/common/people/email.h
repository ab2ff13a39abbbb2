#pragma once

#include "ui/dialogue.h"
#include "ui/fields.h"

// The form of an e-mail address: one "@", and after it a last dot with two letters or more.
bool indirizzoEmailValido(const QString &indirizzo);

// Before a save: False when the address is wrong and the user wants to correct it; the box then has the focus. The name
// is that of the box ("Email", "PEC").
bool controllaCampoEmail(Dialogo &dialogo, CampoTesto *casella, const QString &nome);
