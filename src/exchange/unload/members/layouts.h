#pragma once

#include "exchange/unload/members/boxes.h"

// Named choices of boxes, shared by all workstations.
namespace Scarico::Prospetti {

QStringList nomi(Database &db);
// The ticked boxes; nothing when somebody has deleted it meanwhile.
std::optional<Caselle> leggi(const Sessione &sessione, const QString &nome);
// A new one never takes the place of another.
void scrivi(const Sessione &sessione, const QString &nome, const Caselle &spuntate, bool nuovo);
void elimina(Database &db, const QString &nome);

} // namespace Scarico::Prospetti
