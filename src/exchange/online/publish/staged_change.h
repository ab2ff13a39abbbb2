#pragma once

#include "exchange/online/publish/known_rows.h"
#include "exchange/online/publish/pass.h"

namespace Sorvane {

// What a member has changed online, as the staging tables take it.
class Variazione
{
public:
    Variazione(Giro &giro, int IDAnagrafica); // reads it from the service

    int accoda() const; // as a new change; returns its IdAggiornamento

private:
    const Sessione &m_sessione;
    RigheInLinea m_tabelle;
};

// Members on whose changes somebody has yet to decide.
QSet<int> inAttesaDiRevisione(Database &db);

// The change before it, of the same member, waits for the review with the very same data.
bool ripetuta(Database &db, int IdAggiornamento);

} // namespace Sorvane
