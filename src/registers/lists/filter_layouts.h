#pragma once

#include "registers/lists/filter.h"

class Database;

// Named choices of the columns to show, shared by all workstations. Each grid has its own.
namespace LayoutGriglia {

inline const QString elenco = u"SELECT Layout, IdLayout FROM Layout WHERE Oggetto = ? ORDER BY Layout"_s;

// Shows the layout's columns and hides the others; the conditions stay.
void applica(Database &db, int idLayout, claCampi &campi);
int trova(Database &db, const QString &griglia, const QString &nome); // 0 without one
// Returns the layout's key. One of that name is replaced.
int salva(Database &db, const QString &griglia, const QString &nome, const claCampi &campi);
void elimina(Database &db, int idLayout);

} // namespace LayoutGriglia
