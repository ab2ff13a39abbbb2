#pragma once

#include "exchange/online/link/run_extensions.h"

namespace Sorvane {

// Reads a member's new self-certifications, asks what has to be asked and marks them as fetched. Unlike his other
// changes they wait for no review: what is returned writes them into his record and among his activities.
AutocertificazioniLette ImportaAutocertificazioni(const Sessione &sessione, const clsSorvane &servizio,
                                                  int IDAnagrafica, int cdMatr);

} // namespace Sorvane
