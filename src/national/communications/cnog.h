#pragma once

#include "national/communications/export_files.h"

// The register in the columns of the journalists' national council.
namespace Cnog {

struct Esito
{
    TabellaFoglio tabella;
    int letti = 0; // also those who have moved to another order, and get no row
    QString anomalie;
};
// With a beginning, also who was cancelled in the period. Refuses a member without a usable date of birth.
Esito elabora(const Sessione &sessione, QDate cancellatiDal = {}, QDate cancellatiAl = {});

QString scriviAnomalie(const Cartelle &cartelle, const QString &anomalie); // returns the file

} // namespace Cnog
