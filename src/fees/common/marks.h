#pragma once

#include "core/window.h"
#include "ui/grid.h"

// Grids whose rows are ticked for some work.
namespace Quote {

ColonnaGriglia colonnaSegni(const QString &titolo = u"Sel."_s); // their first column
std::vector<Record> righeSegnate(const Griglia &griglia); // in the order of the screen

// Four buttons that tick and untick all rows, or the highlighted ones; their names end in 1 and 0.
Elemento pulsantiSegni(Finestra &finestra, Griglia *griglia, const QString &nomeParziale, const QStringList &testi);

} // namespace Quote
