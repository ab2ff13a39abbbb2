#pragma once

#include "core/session.h"

namespace Quote {

// What somebody's dues still ask for, for each year in which they do, from that day on; and the lines that say so.
std::map<int, Euro> anniAperti(Database &db, const QString &classe, int cdMatr, QDate dal = {1, 1, 1});
QString elencoAnni(const std::map<int, Euro> &anni);

// Names the open dues of the years after somebody has left, or has passed to the other register. A yearly run may have
// charged him before the council decided; he would be a defaulter for it, or pay the other register's fee.
void avvisaQuoteSuccessive(const Sessione &sessione, const QString &classe, int cdMatr, QDate uscita,
                           bool passa = false);

} // namespace Quote
