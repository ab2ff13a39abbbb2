#pragma once

#include "platform/ftp/ftp_client.h"
#include "platform/transfer/transfer.h"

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

    QString intero(const QString &percorso) const;
    Trasferimento::Risposta esegui(Richiesta richiesta, const QString &percorso);
    QString risposta(const QStringList &comandi); // the server's last line, whatever it says
    void ordina(const QStringList &comandi);

    Trasferimento m_trasferimento;
    QByteArray m_url;
    QString m_cartella = u"/"_s;
    bool m_caduta = false;
};
