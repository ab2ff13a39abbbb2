#pragma once

#include "platform/values/error.h"

#include <curl/curl.h>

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

// A login at a mail server. Its certificate is checked against the system's authorities, or those of the file that
// SSL_CERT_FILE names; a connection that should be encrypted never goes on in clear.
//
//   Connessione imap(u"imap"_s, server);
//   const QByteArray trovati = imap.esegui(u"INBOX"_s, "UID SEARCH ALL").dati;
class Connessione
{
public:
    // "smtp" or "imap". The server is called with the first request, and kept for the following ones.
    Connessione(const QString &protocollo, const Server &server);

    struct Risposta
    {
        QByteArray dati; // what libcurl takes for the content
        QByteArray righe; // every line that the server answered with
    };
    // The path goes into the URL as it stands. Meanwhile the windows keep painting, but take no input. The function is
    // asked now and then whether to wait on: its no throws Interrotto.
    Risposta esegui(const QString &percorso = {}, const QByteArray &comando = {},
                    const std::function<bool()> &prosegue = {});

    // Callbacks run in another thread.
    template<class V> void imposta(CURLoption opzione, V valore)
    {
        if (const CURLcode esito = curl_easy_setopt(m_curl.get(), opzione, valore); esito != CURLE_OK)
            throw ErroreServer(QString::fromUtf8(curl_easy_strerror(esito)));
    }

private:
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> m_curl;
    QString m_host;
    QByteArray m_url;
    QString m_diario;
};

} // namespace Posta
