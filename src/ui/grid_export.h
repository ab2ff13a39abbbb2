#pragma once

#include "ui/grid.h"

// Writes what the user sees of a grid, its columns and rows in their order on the screen, into a text file for
// spreadsheets: every field ends with a semicolon. The file is whole or not there. "avanti" hears the percentage done.
void esportaGriglia(const Griglia &griglia, const QString &percorso, const std::function<void(int)> &avanti = {});
