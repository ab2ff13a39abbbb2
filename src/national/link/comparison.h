#pragma once

#include "national/link/national_register.h"
#include "national/link/notices.h"

namespace AlboUnico {

// Sets the parts of the notice in which our row of ragioniere or associati differs from the national record. Those of
// addresses and e-mail are decided anew; the others and the note only grow.
void ConfrontaAnagrafica(Database &db, const Record &nostra, const Scheda &loro, Notifica &notifica);

} // namespace AlboUnico
