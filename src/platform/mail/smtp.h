#pragma once

#include "platform/mail/connection.h"
#include "platform/mail/message.h"

namespace Posta {

// No mail will ever reach this address: trying again is useless.
class IndirizzoRifiutato : public ErroreServer
{
public:
    IndirizzoRifiutato(const QString &indirizzo, const QString &testo) : ErroreServer(testo), indirizzo(indirizzo) { }

    const QString indirizzo;
};

struct Spedito
{
    QByteArray eml; // as the server got it
    bool chiusuraRegolare = true;
};

// Sends the message over a connection of its own, to all of its recipients or, throwing, to none.
Spedito spedisci(const Server &server, const Messaggio &messaggio);

} // namespace Posta
