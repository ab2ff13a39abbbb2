#pragma once

#include "core/edition.h"
#include "platform/database/condition.h"

namespace Domande {

// The applications that an operation of the procedures acts on.
struct Filtro
{
    QString operazione; // IA decide registrations, IM many at once, CC cancellations, SN notify, MO change, CP delete
    bool elencoSpeciale = false;
    QString protocollo;
    QString cognome;
    QString nome;
};
Condizione elenco(const Filtro &filtro, const Edizione &edizione);

} // namespace Domande
