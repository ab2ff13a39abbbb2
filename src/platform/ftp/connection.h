#pragma once

#include "platform/ftp/ftp_client.h"
#include "platform/values/error.h"

#include <QBuffer>
#include <curl/curl.h>

// What cFtpDotNet asks of libcurl; a failure is thrown. libcurl logs in again when the server has hung up, so the
// current folder is kept here and the server gets whole paths.
class ConnessioneFtp
{
public:
    enum class Cifratura { Nessuna, Esplicita, Implicita };
    ConnessioneFtp(const AccessoFtp &accesso, Cifratura cifratura, std::chrono::seconds attesa); // logs in

    bool caduta() const { return m_caduta; }

    QByteArray ricevi(const QString &file);
    void invia(const QByteArray &contenuto, const QString &file);
    std::optional<qint64> dimensione(const QString &file); // nothing when there is no such file
    void elimina(const QString &file);
    void rinomina(const QString &file, const QString &nuovo);

    void entra(const QString &cartella);
    void creaCartella(const QString &cartella);
    QStringList elenca();

private:
    enum class Richiesta { Comandi, Ricezione, Invio, Elenco };

    template<class V> void imposta(CURLoption opzione, V valore);
    QString intero(const QString &percorso) const;
    void esegui(Richiesta richiesta, const QString &percorso);
    CURLcode trasferisci();
    QString risposta(const QStringList &comandi); // the server's last line, whatever it says
    void ordina(const QStringList &comandi);

    QBuffer m_dati;
    QByteArray m_risposte;
    std::array<char, CURL_ERROR_SIZE> m_dettaglio{};
    std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> m_motore; // holds the connection
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> m_curl;
    QByteArray m_url;
    QString m_cartella = u"/"_s;
    bool m_caduta = false;
};
