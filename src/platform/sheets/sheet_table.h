#pragma once

#include "platform/sheets/sheet_writer.h"

// A table that is made first and written afterwards, as the only sheet of a workbook.
struct TabellaFoglio
{
    QString nome;
    std::vector<ColonnaFoglio> colonne;
    QList<QVariantList> righe = {};

    void scrivi(const QString &percorso) const
    {
        ScrittoreFogli fogli(percorso);
        fogli.foglio(nome, colonne);
        for (const QVariantList &riga : righe)
            fogli.riga(riga);
        fogli.concludi();
    }
};
