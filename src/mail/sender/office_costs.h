#pragma once

#include "platform/database/database.h"

// Unit costs that the office sets, postage for instance, by name.
namespace CostiUfficio {

// A cost that isn't there yet is added with the default.
Euro leggi(Database &db, const QString &nome, Euro predefinito, const QString &descrizione);
void salva(Database &db, const QString &nome, Euro importo, const QString &descrizione);

} // namespace CostiUfficio
