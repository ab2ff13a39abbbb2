#pragma once

#include "core/session.h"

// Members who have died are not written to: who writes to many leaves them out, and names them.
namespace Deceduti {

// Of these members, by key and name.
QMap<int, QString> tra(Database &db, const QVariantList &membri);
// Of those that the user has chosen himself. None when all have died: he writes to their heirs.
QMap<int, QString> traScelti(Database &db, const QVariantList &membri);
void nomina(const Sessione &sessione, const QMap<int, QString> &deceduti);

} // namespace Deceduti
