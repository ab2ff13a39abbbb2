#pragma once

#include "core/session.h"
#include "mail/labels/print_order.h"

// The members' labels on continuous forms, whose measures are settings.
namespace Etichette {

struct FiltroDiretta
{
    enum Dove { Tutte, Italia, Estero, PerCap };

    QString tipoPosta;
    Dove dove = Tutte;
    QString dalCap = {}; // what is no number is no limit
    QString alCap = {};
};

// The lines of each label.
std::vector<QStringList> etichetteDirette(Database &db, const FiltroDiretta &filtro, const Ordinamento &ordine);
void stampaDiretta(const Sessione &sessione, const FiltroDiretta &filtro, const Ordinamento &ordine,
                   const QString &stampante);

} // namespace Etichette
