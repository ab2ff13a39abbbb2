#pragma once

#include "ui/dialogue.h"
#include "update/work.h"

namespace Aggiornamento {

struct Richiesta
{
    QString percorso; // of the register
    QString applicazione;
    QString analisi = {}; // the database to take descriptions from; empty for none
    bool ancheAltrove = false; // an update by another workstation will do: nobody there has to close for a second one
};

enum class Esito {
    Rinunciato, // the register is open elsewhere, and the user doesn't wait: nothing was done or logged
    Annullato,
    Completato
};

// Brings a register to the release of the reference database: backup, schema, rows and data steps in one transaction,
// compaction. Nobody else has the register open meanwhile, not even this program.
Esito AggiornaDatabase(const Richiesta &richiesta, Database &riferimento, Dialogo &dialogo, const Riepilogo &riepilogo);

} // namespace Aggiornamento
