#pragma once

#include "core/session.h"

// "EDIZIONE --nuovo-registro [PERCORSO]" makes an empty register, which this workstation opens from then on.
inline const QString opzioneNuovoRegistro = u"--nuovo-registro"_s;
// Answers on the terminal and needs no screen. Returns the exit code.
int nuovoRegistro(const QStringList &argomenti);

// After the login: an administrator enters the order's data where the register has none, and the session takes them.
// False when he gave up.
bool completaPrimoAvvio(Sessione &sessione);
