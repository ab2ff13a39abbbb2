#pragma once

#include "core/session.h"
#include "registers/common/status/history.h"

// The sections and sectors of the register that a member belongs to, and the columns of ragioniere derived from them.
namespace Sezioni {

// The edition keeps sectors.
bool esistono(const Sessione &sessione);
QStringList tutte(const Sessione &sessione); // A and B in editions without sectors

// He is registered in one of them, also before his sectors are entered, or has a sector of it; over ragioniere.
Condizione appartiene(const QVariantList &sezioni);

QString principale(Database &db, int cdMatr); // the one of his record
// The journalists' first four categories are their sections: after another section than before, or the first one, his
// category follows. The others, as pensioners', are the office's.
void seguiCategoria(const Sessione &sessione, int cdMatr, const QString &prima);

// Writes Settori, SettoriExt, Set and what else follows from the sectors (AggiornaSettoriRagioniere), for one member or
// for all. One member's number follows his section too.
void aggiorna(const Sessione &sessione, int cdMatr = 0);

// The sections a member has been registered in, as his events say (LeggiSezioneStato).
struct Iscrizione
{
    QString sezione;
    QDate dal;
    int numero = 0;
    bool attuale = false;
};
std::vector<Iscrizione> iscrizioni(const Sessione &sessione, const Storia &storia);

} // namespace Sezioni
