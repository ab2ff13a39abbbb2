#pragma once

#include "national/link/national_register.h"

namespace AlboUnico {

// A national record as people read it: labels and values. Names of orders and of other registers are our own.
QList<std::pair<QString, QString>> righeScheda(Database &db, const Scheda &scheda);

} // namespace AlboUnico
