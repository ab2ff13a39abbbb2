#pragma once

#include "core/session.h"

namespace Protocollo {

// What waits for the user at the desk.
struct InAttesa
{
    int notificheUscita = 0;
    int notificheIngresso = 0;
    int file = 0; // messages in the intake folder
    QString irraggiungibile; // that folder, when it can't be read

    static InAttesa leggi(const Sessione &sessione);
    int notifiche(const QString &registro) const;
    QString testo() const; // a line for each kind
};

} // namespace Protocollo
