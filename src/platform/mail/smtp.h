#pragma once

#include "platform/mail/connection.h"
#include "platform/mail/message.h"

namespace Posta {

// Mail doesn't reach this address: trying again at once is useless.
class IndirizzoRifiutato : public ErroreServer
{
public:
    IndirizzoRifiutato(const QString &indirizzo, const QString &testo, bool casellaPiena = false)
        : ErroreServer(testo), indirizzo(indirizzo), casellaPiena(casellaPiena)
    {
    }

    const QString indirizzo;
    const bool casellaPiena; // or else nobody has it
};

// The message has left, and the server said neither yes nor no: its recipients may have it.
class EsitoIgnoto : public ErroreServer
{
public:
    EsitoIgnoto(const QString &testo, const QByteArray &eml)
        : ErroreServer(u"Il messaggio può essere già partito: controllare prima di spedirlo di nuovo.\n"_s + testo),
          eml(eml)
    {
    }

    const QByteArray eml; // as the server got it
};

// Carries messages to a server, over one connection for as long as that lasts:
//
//   Corriere corriere(server);
//   for (const Messaggio &messaggio : messaggi)
//       corriere.spedisci(messaggio);
//   const bool regolare = corriere.congeda();
class Corriere
{
public:
    explicit Corriere(const Server &server) : m_server(server) { }
    Corriere(const Corriere &) = delete;

    // To all of its recipients or, throwing anything but EsitoIgnoto, to none. Returns the message as the server got
    // it.
    QByteArray spedisci(const Messaggio &messaggio);
    // Takes leave of the server; false when that did not answer. Another message calls it again.
    bool congeda();

private:
    const Server m_server;
    std::unique_ptr<Connessione> m_smtp;
};

} // namespace Posta
