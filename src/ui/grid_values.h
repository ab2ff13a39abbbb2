#pragma once

#include "ui/grid.h"

// Shows rows that no table holds: a value for each of the grid's columns, in their order.
inline void mostraValori(Griglia &griglia, Database &db, const QList<QVariantList> &righe)
{
    QStringList colonne;
    for (const ColonnaGriglia &colonna : griglia.modello()->colonne())
        colonne << u"value ->> %1 AS "_s.arg(colonne.size()) + identificatore(colonna.chiave);
    griglia.mostra(db, u"SELECT %1 FROM json_each(?)"_s.arg(colonne.join(u", ")),
                   comeElenco(QVariantList(righe.begin(), righe.end())));
}
