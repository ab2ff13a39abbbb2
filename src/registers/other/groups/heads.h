#pragma once

#include "core/edition.h"
#include "platform/database/condition.h"

// The heads of a group. Its row names the one appointed last, member or not, who signs its letters; its record shows
// the latest who is still a member; the history has them all.
namespace Responsabili {

// The members but the current head: cd_matr, tipo (the class), ds_cognome, ds_nome, descr.
Condizione candidati(const Edizione &edizione, int gruppo);
void nomina(Database &db, int gruppo, const QString &classe, int chiave, QDate giorno);

QString ultimoTraIComponenti(Database &db, int gruppo); // "ROSSI ANNA dal 10/01/2026"
// "Dott. ANNA ROSSI"; only a member of the order has a title.
QString firmatario(Database &db, int gruppo);
Condizione storico(const Edizione &edizione, int gruppo); // dt_nomina, ds_cognome, ds_nome, descr

} // namespace Responsabili
