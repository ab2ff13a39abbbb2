#pragma once

#include "core/window.h"
#include "fees/collections/statement/statement.h"
#include "ui/grid.h"

namespace Quote {

// The dues and the payments of a statement, with their totals.
struct GriglieEstratto
{
    GriglieEstratto();
    // Each grid with its buttons, and the totals under it.
    Elemento colonna(const Elemento &comandiDovute, const Elemento &comandiVersamenti) const;
    void mostra(Database &db, const EstrattoConto &estratto) const; // with no row chosen

    Griglia *dovute;
    Griglia *versamenti;
    Scritta *dovuto = conNome(u"PanDovuto"_s, new Scritta);
    Scritta *daVersare = conNome(u"PanDaVersare"_s, new Scritta);
    Scritta *versato = conNome(u"PanVersato"_s, new Scritta);
};

// The row that the user has chosen.
std::optional<Record> rigaScelta(const Griglia *griglia);

} // namespace Quote
