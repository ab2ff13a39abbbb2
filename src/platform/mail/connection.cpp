#include "platform/mail/connection.h"

#include "platform/values/long_work.h"

#include <QEventLoop>
#include <QThread>
#include <QTimer>

namespace Posta {
namespace {

constexpr long secondiPerCollegarsi = 30;
constexpr long secondiDiSilenzio = 300;

CURL *nuovoCurl()
{
    static const CURLcode avviato = curl_global_init(CURL_GLOBAL_DEFAULT);
    CURL *curl = avviato == CURLE_OK ? curl_easy_init() : nullptr;
    if (!curl)
        throw ErroreServer(u"Impossibile avviare il componente di posta."_s);
    return curl;
}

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

size_t accoda(char *dati, size_t, size_t quanti, void *dove)
{
    static_cast<QByteArray *>(dove)->append(dati, qsizetype(quanti));
    return quanti;
}

int fermaSeChiesto(void *, curl_off_t, curl_off_t, curl_off_t, curl_off_t)
{
    return QThread::currentThread()->isInterruptionRequested();
}

// libcurl waits for some answers without giving the control back, so it gets a thread of its own.
CURLcode trasferisci(CURL *curl, const std::function<bool()> &prosegue)
{
    CURLcode esito = CURLE_OK;
    const std::unique_ptr<QThread> lavoro(QThread::create([&] { esito = curl_easy_perform(curl); }));
    QEventLoop attesa;
    QObject::connect(lavoro.get(), &QThread::finished, &attesa, &QEventLoop::quit);
    QTimer sguardo;
    sguardo.callOnTimeout([&] {
        if (!prosegue())
            lavoro->requestInterruption();
    });
    if (prosegue)
        sguardo.start(std::chrono::milliseconds(50));
    lavoro->start();
    attesa.exec(QEventLoop::ExcludeUserInputEvents);
    lavoro->wait();
    return esito;
}

QString spiega(CURLcode esito)
{
    switch (esito) {
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT: return u"Il server di posta %1 non è raggiungibile."_s;
    case CURLE_OPERATION_TIMEDOUT: return u"Il server di posta %1 non risponde."_s;
    case CURLE_LOGIN_DENIED: return u"Il server di posta %1 non accetta il nome utente o la password."_s;
    case CURLE_PEER_FAILED_VERIFICATION: return u"Il certificato del server di posta %1 non è attendibile."_s;
    case CURLE_USE_SSL_FAILED:
    case CURLE_SSL_CONNECT_ERROR: return u"Impossibile stabilire una connessione cifrata con il server di posta %1."_s;
    default: return u"Il server di posta %1 non ha eseguito la richiesta."_s;
    }
}

} // namespace

Connessione::Connessione(const QString &protocollo, const Server &server)
    : m_curl(nuovoCurl(), &curl_easy_cleanup),
      m_host(server.host),
      m_url(urlDi(protocollo, server)),
      m_diario(server.diario)
{
    imposta(CURLOPT_NOSIGNAL, 1L);
    imposta(CURLOPT_PROXY, ""); // a proxy for the web is none for mail
    imposta(CURLOPT_CONNECTTIMEOUT, secondiPerCollegarsi);
    imposta(CURLOPT_SERVER_RESPONSE_TIMEOUT, secondiDiSilenzio);
    imposta(CURLOPT_LOW_SPEED_LIMIT, 1L);
    imposta(CURLOPT_LOW_SPEED_TIME, secondiDiSilenzio);
    if (server.cifratura == Cifratura::StartTls)
        imposta(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    if (const QByteArray autorita = qgetenv("SSL_CERT_FILE"); !autorita.isEmpty())
        imposta(CURLOPT_CAINFO, autorita.constData());
    if (!server.utente.isEmpty()) {
        imposta(CURLOPT_USERNAME, server.utente.toUtf8().constData());
        imposta(CURLOPT_PASSWORD, server.password.toUtf8().constData());
    }
}

Connessione::Risposta Connessione::esegui(const QString &percorso, const QByteArray &comando,
                                          const std::function<bool()> &prosegue)
{
    if (comando.contains('\r') || comando.contains('\n'))
        throw ErroreServer(u"Un comando per il server di posta non può andare a capo."_s);
    Risposta risposta;
    std::array<char, CURL_ERROR_SIZE> dettaglio{};
    imposta(CURLOPT_URL, QByteArray(m_url + percorso.toUtf8()).constData());
    imposta(CURLOPT_CUSTOMREQUEST, comando.isEmpty() ? nullptr : comando.constData());
    imposta(CURLOPT_WRITEFUNCTION, &accoda);
    imposta(CURLOPT_WRITEDATA, &risposta.dati);
    imposta(CURLOPT_HEADERFUNCTION, &accoda);
    imposta(CURLOPT_HEADERDATA, &risposta.righe);
    imposta(CURLOPT_ERRORBUFFER, dettaglio.data());
    imposta(CURLOPT_XFERINFOFUNCTION, &fermaSeChiesto);
    imposta(CURLOPT_NOPROGRESS, long(!prosegue));
    const CURLcode esito = trasferisci(m_curl.get(), prosegue);
    // The server's farewell comes when these are gone.
    imposta(CURLOPT_HEADERFUNCTION, nullptr);
    imposta(CURLOPT_HEADERDATA, nullptr);
    imposta(CURLOPT_ERRORBUFFER, nullptr);
    if (QFile diario(m_diario); !m_diario.isEmpty() && diario.open(QIODevice::Append))
        diario.write(QDateTime::currentDateTime().toString(Qt::ISODate).toLatin1() + ' ' + m_url + percorso.toUtf8()
                     + ' ' + comando + ": " + (dettaglio[0] ? dettaglio.data() : curl_easy_strerror(esito)) + '\n');
    if (prosegue && (esito == CURLE_ABORTED_BY_CALLBACK || !prosegue()))
        throw Interrotto();
    if (esito != CURLE_OK)
        throw ErroreServer(spiega(esito).arg(m_host) + u'\n'
                           + QString::fromUtf8(dettaglio[0] ? dettaglio.data() : curl_easy_strerror(esito)));
    return risposta;
}

} // namespace Posta
