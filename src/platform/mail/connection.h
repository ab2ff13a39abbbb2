#pragma once

#include "platform/transfer/transfer.h"

namespace Posta {

enum class Cifratura { Nessuna, StartTls, Implicita };

struct Server
{
    QString host;
    int porta = 0; // 0 or less: the protocol's usual one
    QString utente;
    QString password;
    Cifratura cifratura = Cifratura::Implicita;
    QString diario = {}; // a file that each request is added to, with its outcome; the login is not among them
};

// The server could not be reached, was not trusted, or said no.
class ErroreServer : public Errore
{
public:
    using Errore::Errore;
};

// A login at a mail server. A connection that should be encrypted never goes on in clear.
//
//   Connessione imap(u"imap"_s, server);
//   const QByteArray trovati = imap.esegui(u"INBOX"_s, "UID SEARCH ALL").dati;
class Connessione
{
public:
    // "smtp" or "imap". The server is called with the first request, and kept for the following ones.
    Connessione(const QString &protocollo, const Server &server);

    using Risposta = Trasferimento::Risposta;
    // The path goes into the URL as it stands. Meanwhile the windows keep painting, but take no input. The function is
    // asked now and then whether to wait on: its no throws Interrotto.
    Risposta esegui(const QString &percorso = {}, const QByteArray &comando = {},
                    const std::function<bool()> &prosegue = {});

    // Callbacks run in another thread.
    template<class V> void imposta(CURLoption opzione, V valore) { m_trasferimento.imposta(opzione, valore); }

private:
    Trasferimento m_trasferimento;
    QString m_host;
    QByteArray m_url;
    QString m_diario;
};

} // namespace Posta
