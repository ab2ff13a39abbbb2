#pragma once

#include "ui/dialogue.h"

// Tells the user what went wrong, in the words he knows. Every error ends here, once.
void segnalaErrore(Dialogo &dialogo, const std::exception &errore, const QString &sorgente);
