#pragma once

#include "core/session.h"

namespace AnagrafeTributaria {

// The Agenzia's answer to a communication.
struct Ricevuta
{
    QString file; // that it refers to
    QString protocollo;
    QString progressivo;
    QString errori; // a line for each tax code that was not accepted

    // Refuses what is no receipt, and asks about one for another sender. What was read until then stays.
    void leggi(const Sessione &sessione, const QString &percorso);
};

} // namespace AnagrafeTributaria
