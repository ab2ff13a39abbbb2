#pragma once

#include "core/session.h"

// The report printer Lindovar, which takes its orders from a file of lines "name=value".
namespace Stampatore {

// A text and a path as the value of such a line.
QString formula(const QString &testo);
QString percorso(const QString &file);

// Writes the file and waits for the program's end. What it has to say without a screen is shown here; False then.
bool esegui(const Sessione &sessione, const QString &nomeFile, const QStringList &variabili, bool aVideo,
            const QString &lavoro = {}); // the title under which the user can stop work that is not on the screen

} // namespace Stampatore
