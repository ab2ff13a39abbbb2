#pragma once

#include "support/test_server.h"

// An SMTP server that wants the login "ordine" with "segreta", and whose certificate this program trusts from now on.
// It refuses recipients at rifiutato.example for good, those at occupato.example for now, and won't relay to
// altrove.example. Once it has a message for muto.example, it hangs up without a word.
class ServerSmtp
{
public:
    enum Cifratura { InChiaro, StartTls, Implicita };

    explicit ServerSmtp(Cifratura cifratura = StartTls);

    quint16 porta() const { return m_server.porta(); }
    void ferma() { m_server.ferma(); }
    // The row of the table Account that sends through it; with implicit TLS, one for certified mail.
    QVariantMap account() const;

    struct Ricevuto
    {
        QStringList destinatari; // of the envelope
        QByteArray eml;
    };
    QList<Ricevuto> ricevuti(); // since the last call

private:
    const Cifratura m_cifratura;
    ServerProva m_server;
    int m_letti = 0;
};
