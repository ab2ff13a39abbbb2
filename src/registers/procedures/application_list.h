#pragma once

#include "core/edition.h"
#include "platform/database/database.h"

namespace Domande {

// The applications that an operation of the procedures acts on.
struct Filtro
{
    QString operazione; // of those for listed applications in core/operations.h
    bool elencoSpeciale = false;
    QString protocollo;
    QString cognome;
    QString nome;
    bool soloDaNotificare = false; // those decided whose notice hasn't been written
};
Condizione elenco(const Filtro &filtro, const Edizione &edizione);
// The row of an application deleted at another workstation passes to the next one that is filed: refuses that one.
qint64 rigaElencata(Database &db, const Record &elencata);

} // namespace Domande
