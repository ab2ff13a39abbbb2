#pragma once

#include "core/session.h"

namespace Protocollo {

// What waits for the user at the desk.
struct InAttesa
{
    QMap<QString, int> notifiche; // of entries that he has still to view, by register
    int file = 0; // messages in the intake folder
    QString irraggiungibile; // that folder, when it can't be read

    static InAttesa leggi(const Sessione &sessione);
    QString testo() const; // a line for each kind
};

} // namespace Protocollo
