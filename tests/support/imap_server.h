#pragma once

#include "protocol/service/mailboxes.h"
#include "support/test_server.h"

// A real IMAP server with one mailbox. While it lives, its certificate is the trusted one.
class ServerImap
{
public:
    explicit ServerImap(Posta::Cifratura cifratura = Posta::Cifratura::Implicita);
    ~ServerImap() { qunsetenv("SSL_CERT_FILE"); }

    Posta::Server accesso() const;
    Protocollo::AccountImap account() const; // the same, as the protocol keeps it
    // The folder by its name on the server; none for the inbox.
    void consegna(const QByteArray &eml, const QDateTime &ricevuto, const QString &cartella = {});
    int letti() const; // messages of the inbox that are marked as read

private:
    const Posta::Cifratura m_cifratura;
    ServerProva m_server{ServerProva::SenzaPrivilegi};
    int m_consegnati = 0;
};
