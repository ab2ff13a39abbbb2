#pragma once

#include "platform/mail/connection.h"
#include "platform/mail/message.h"
#include "platform/values/long_work.h"

namespace Posta {

// A mailbox on a server, to be read only: no message is deleted, moved or marked as read. The user can stop every wait.
class Imap
{
public:
    struct Voce
    {
        qint64 uid = 0;
        QDateTime ricevuto;
        Messaggio intestazioni; // sender, first recipients, subject, date and Message-ID
    };
    static inline const QString inArrivo = u"INBOX"_s;

    explicit Imap(const Server &server);

    QStringList cartelle();
    // Those received from that day on, or all; the oldest first.
    std::vector<Voce> elenco(const QString &cartella, QDate dal = {});
    QByteArray messaggio(const QString &cartella, qint64 uid); // the whole EML

private:
    // One answer of the server. What it sends by its length stands apart.
    struct Risposta
    {
        QString testo;
        QByteArray blocco;
    };
    std::vector<Risposta> chiedi(const QString &cartella, const QString &comando, const QString &attese,
                                 LavoroLungo &lavoro, int fatti = 0);

    QStringList cerca(const QString &cartella, QDate dal); // their UIDs

    Connessione m_connessione;
};

} // namespace Posta
