#pragma once

#include "registers/common/status/history.h"

// How long a member has been on a register. Whoever left and came back keeps the days he had.
namespace Anzianita {

// The latest registration, moved back by the days of the earlier periods.
QDate data(const std::vector<Storia::Periodo> &periodi);
// "Iscritto dal 12/05/1990 al 01/02/1995 e dal 10/03/2001"
QString testo(const std::vector<Storia::Periodo> &periodi);

// The date that the member's record holds is the one that follows from his events (CalcolaAnzianita).
bool concorda(const Sessione &sessione, int cdMatr, bool elencoSpeciale);
// His record holds the seniority on the register that he is on, or left last. One that other means have written there
// stays until his events say another than before.
void aggiorna(Database &db, const Storia &storia, QDate prima);

} // namespace Anzianita
