#pragma once

#include "core/session.h"

// The sections and sectors of the register that a member belongs to, and the columns of ragioniere derived from them.
namespace Sezioni {

// The edition keeps sectors.
bool esistono(const Sessione &sessione);
// The professional titles of a member's sectors: "Ingegnere Civile Ingegnere Industriale".
QString titoli(const Sessione &sessione, int cdMatr);

// Writes Settori, SettoriExt, Set and what else follows from the sectors (AggiornaSettoriRagioniere), for one member or
// for all.
void aggiorna(const Sessione &sessione, int cdMatr = 0);

// What the status events say (LeggiSezioneStato): the sections a member has been registered in, and when he left.
struct Iscrizione
{
    QString sezione;
    QDate dal;
    int numero = 0;
    bool attuale = false;
};
struct Storia
{
    std::vector<Iscrizione> iscrizioni;
    QDate cancellazione; // the latest of each
    QDate radiazione;
    QDate trasferimento;
};
Storia storia(const Sessione &sessione, int cdMatr);

} // namespace Sezioni
