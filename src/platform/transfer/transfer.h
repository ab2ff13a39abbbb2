#pragma once

#include "platform/values/error.h"

#include <curl/curl.h>

// A conversation with one server through libcurl, which speaks its protocol. The server's certificate is checked
// against the system's authorities, or those of the file that SSL_CERT_FILE names. The connection is kept for the next
// request.
//
//   Trasferimento ftp;
//   ftp.imposta(CURLOPT_URL, "ftp://127.0.0.1/a.jpg");
//   LavoroLungo lavoro(u"In attesa del server FTP ..."_s);
//   if (const auto risposta = ftp.esegui([&] { return lavoro.prosegue(); }); risposta.esito == CURLE_OK)
//       scriviFile(file, risposta.dati);
class Trasferimento
{
public:
    // A longer answer breaks the transfer off, and so does a server that stays silent for so long.
    explicit Trasferimento(std::chrono::seconds silenzio = std::chrono::minutes(5),
                           qsizetype rispostaMassima = std::numeric_limits<qsizetype>::max());
    Trasferimento(const Trasferimento &) = delete;
    ~Trasferimento(); // waits for no farewell

    // Callbacks run in another thread.
    template<class V> void imposta(CURLoption opzione, V valore)
    {
        if (const CURLcode esito = curl_easy_setopt(m_curl.get(), opzione, valore); esito != CURLE_OK)
            throw Errore(QString::fromUtf8(curl_easy_strerror(esito)));
    }
    void accedi(const QString &utente, const QString &password);
    template<class V> V notizia(CURLINFO quale) const // of the last request
    {
        V valore{};
        curl_easy_getinfo(m_curl.get(), quale, &valore);
        return valore;
    }

    struct Risposta
    {
        CURLcode esito = CURLE_FAILED_INIT; // CURLE_ABORTED_BY_CALLBACK when it was to wait no longer
        QString dettaglio; // the same in libcurl's words
        QByteArray dati; // what libcurl takes for the content
        QByteArray righe; // every other line that the server answered with
    };
    // Meanwhile the windows keep painting, but take no input. The function is asked now and then whether to wait on.
    Risposta esegui(const std::function<bool()> &prosegue = {});

private:
    static size_t ricevi(char *dati, size_t, size_t quanti, void *trasferimento);
    CURLcode trasferisci();

    const qsizetype m_massimo;
    Risposta m_risposta;
    std::array<char, CURL_ERROR_SIZE> m_dettaglio{};
    std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> m_motore; // holds the connection
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> m_curl;
};
