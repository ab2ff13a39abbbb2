#pragma once

#include "ui/dialogue.h"

// Writes an error to error.log in the program folder and shows it. After a fatal one the caller ends the program.
void scriviErrorLog(Dialogo &dialogo, const QString &procedura, const std::exception &errore, bool fatale = false);
// Only writes there: what the user need not be stopped for.
void annotaErrorLog(const Dialogo &dialogo, const QString &procedura, const QString &testo);
