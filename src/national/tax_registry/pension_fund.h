#pragma once

#include "core/session.h"

// What the register keeps of its members' position with their pension fund.
namespace CassaPrevidenza {

// A row of the fund's workbook; at least one of the days is given.
struct Attivita
{
    QString codiceFiscale;
    QDate cessazione;
    QDate ripresa;
};
std::vector<Attivita> leggiFileCassa(const QString &percorso);

struct Importazione
{
    int aggiornate = 0;
    QStringList avvisi; // of the rows that belong to nobody
};
Importazione importa(Database &db, const std::vector<Attivita> &righe);

// Changes of state as the user has seen them in the list, which another workstation may have numbered anew since.
void eliminaVariazioni(Database &db, int cdMatr, const std::vector<Record> &variazioni);

} // namespace CassaPrevidenza
