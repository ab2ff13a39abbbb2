#pragma once

#include "exchange/trainee_unload/boxes.h"
#include "platform/database/database.h"

// Named choices of boxes, shared by all workstations. They are found by name: a deleted one's key may come back.
namespace Scarico::Prat::Prospetti {

QStringList nomi(Database &db);
// The ticked boxes; nothing when somebody has deleted it meanwhile.
std::optional<Caselle> leggi(Database &db, const QString &nome);
// A new one never takes the place of another.
void scrivi(Database &db, const QString &nome, const Caselle &spuntate, bool nuovo);
void elimina(Database &db, const QString &nome);

} // namespace Scarico::Prat::Prospetti
