#pragma once

#include "mail/sending/message/draft.h"

namespace Spedizione {

struct RichiestaInvio
{
    QString canali = u"FEC"_s;
    Bozza bozza;
    std::optional<int> accountEmail;
    std::optional<int> accountPec;
    QString indirizzoDiProva; // gets the first row's message, and nothing is logged or leaves the queue
    bool copiaEml = false; // the user is asked where to save the message, with all its recipients

    std::function<void(const QString &fase, int percento)> avanza = [](const QString &, int) {}; // may throw Interrotto
    std::function<void(const QString &)> mostraTesto = [](const QString &) {}; // too long for a box
};

// Writes the message into the rows and sends them: e-mail, then certified mail. Each message is logged, and its rows
// leave the queue, once the server has it; whatever stops the run, exactly the unsent rows stay.
void EseguiInvio(const Coda &coda, const RichiestaInvio &richiesta);

} // namespace Spedizione
