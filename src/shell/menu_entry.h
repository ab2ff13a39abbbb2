#pragma once

#include "core/session.h"

// Puts an installed program into the desktop's menu, with the name of its order, the first time that it serves here.
// Whoever takes it out again is left in peace until the installation moves.
void inserisciNelMenu(const Edizione &edizione, const QString &programma);
