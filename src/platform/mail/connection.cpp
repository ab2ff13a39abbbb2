#include "platform/mail/connection.h"

#include "platform/values/long_work.h"

namespace Posta {
namespace {

QByteArray urlDi(const QString &protocollo, const Server &server)
{
    QUrl url;
    url.setScheme(server.cifratura == Cifratura::Implicita ? protocollo + u's' : protocollo);
    url.setHost(server.host);
    if (server.porta > 0)
        url.setPort(server.porta);
    if (!url.isValid() || url.host().isEmpty())
        throw ErroreServer(u"Il nome o la porta del server di posta '%1' non sono validi."_s.arg(server.host));
    return url.toEncoded() + '/';
}

QString spiega(CURLcode esito)
{
    switch (esito) {
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT: return u"Il server di posta %1 non è raggiungibile."_s;
    case CURLE_OPERATION_TIMEDOUT: return u"Il server di posta %1 non risponde."_s;
    case CURLE_LOGIN_DENIED: return u"Il server di posta %1 non accetta il nome utente o la password."_s;
    case CURLE_REMOTE_FILE_NOT_FOUND: return u"Il messaggio non è più sul server di posta %1."_s;
    case CURLE_PEER_FAILED_VERIFICATION: return u"Il certificato del server di posta %1 non è attendibile."_s;
    case CURLE_USE_SSL_FAILED:
    case CURLE_SSL_CONNECT_ERROR: return u"Impossibile stabilire una connessione cifrata con il server di posta %1."_s;
    default: return u"Il server di posta %1 non ha eseguito la richiesta."_s;
    }
}

} // namespace

Connessione::Connessione(const QString &protocollo, const Server &server)
    : m_host(server.host), m_url(urlDi(protocollo, server)), m_diario(server.diario)
{
    imposta(CURLOPT_PROXY, ""); // a proxy for the web is none for mail
    if (server.cifratura == Cifratura::StartTls)
        imposta(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    if (!server.utente.isEmpty())
        m_trasferimento.accedi(server.utente, server.password);
}

Connessione::Risposta Connessione::esegui(const QString &percorso, const QByteArray &comando,
                                          const std::function<bool()> &prosegue)
{
    if (comando.contains('\r') || comando.contains('\n'))
        throw ErroreServer(u"Un comando per il server di posta non può andare a capo."_s);
    imposta(CURLOPT_URL, QByteArray(m_url + percorso.toUtf8()).constData());
    imposta(CURLOPT_CUSTOMREQUEST, comando.isEmpty() ? nullptr : comando.constData());
    Risposta risposta = m_trasferimento.esegui(prosegue);
    if (risposta.esito == CURLE_AUTH_ERROR) { // where a server also offers Kerberos, libcurl tries that alone
        imposta(CURLOPT_LOGIN_OPTIONS, "AUTH=PLAIN;AUTH=LOGIN");
        risposta = m_trasferimento.esegui(prosegue);
    }
    if (QFile diario(m_diario); !m_diario.isEmpty() && diario.open(QIODevice::Append))
        diario.write(QDateTime::currentDateTime().toString(Qt::ISODate).toLatin1() + ' ' + m_url + percorso.toUtf8()
                     + ' ' + comando + ": " + risposta.dettaglio.toUtf8() + '\n');
    if (prosegue && (risposta.esito == CURLE_ABORTED_BY_CALLBACK || !prosegue()))
        throw Interrotto();
    if (risposta.esito != CURLE_OK)
        throw ErroreServer(spiega(risposta.esito).arg(m_host) + u'\n' + risposta.dettaglio);
    return risposta;
}

} // namespace Posta
