#pragma once

#include "core/session.h"

#include <QVersionNumber>

// Copies a signed file beside its target, verifies that copy, and only then puts it in place: what was checked is what
// gets installed. It keeps the source's date; a program stays executable and gets its signature beside it. A version
// below the least one is refused.
void copiaFirmata(const Cartelle &cartelle, const QString &sorgente, const QString &destinazione,
                  const QVersionNumber &minima = {});

// Throws, with the reason, when this user can put no file there.
void provaScrittura(const QString &cartella);

// Tries until the copy succeeds or the time is over: the file may still be in use, or the share away for a moment. The
// last error goes to error.log.
bool CopiaConRiprova(Dialogo &dialogo, std::chrono::seconds limite, const std::function<void()> &copia);
