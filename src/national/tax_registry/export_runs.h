#pragma once

#include "national/tax_registry/options.h"

// The two exports from their first check to their last message.
namespace AnagrafeTributaria {

void EsportaAnagrafeTributaria(const Sessione &sessione, const Opzioni &opzioni, QWidget *padre);
void EsportaVariazioni(const Sessione &sessione, const Opzioni &opzioni);

} // namespace AnagrafeTributaria
