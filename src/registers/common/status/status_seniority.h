#pragma once

#include "platform/database/database.h"

// How long a member has been on a register. Whoever left and came back keeps the days he had.
namespace Anzianita {

struct Periodo
{
    QDate dal;
    QDate al; // invalid while he is registered
};
std::vector<Periodo> periodi(Database &db, int cdMatr, bool elencoSpeciale);
// Of all who are registered on the Ravi now, by their key.
std::map<int, std::vector<Periodo>> periodiDegliIscritti(Database &db);

// The latest registration, moved back by the days of the earlier periods.
QDate data(const std::vector<Periodo> &periodi);
// "Iscritto dal 12/05/1990 al 01/02/1995 e dal 10/03/2001"
QString testo(const std::vector<Periodo> &periodi);

// The date that the member's record holds is the one that follows from his events (CalcolaAnzianita).
bool concorda(Database &db, int cdMatr, bool elencoSpeciale);
// After a registration or a cancellation; inside its transaction.
void aggiorna(Database &db, int cdMatr, bool elencoSpeciale);

} // namespace Anzianita
