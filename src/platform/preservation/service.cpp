#include "platform/preservation/service.h"

#include "platform/values/files.h"
#include "platform/values/long_work.h"

#include <QJsonDocument>

#include <curl/curl.h>

namespace Conservazione {

namespace {

constexpr long secondiPerCollegarsi = 30;
constexpr long secondiDiSilenzio = 300;
constexpr qsizetype rispostaMassima = 1 << 20;

using Parametri = QMap<QString, QString>;

QByteArray urlDi(const Servizio &servizio, const QString &operazione, const Parametri &parametri)
{
    if (servizio.indirizzo.isEmpty())
        throw Errore(u"Indirizzo del servizio di conservazione non inserito!"_s);
    if (!indirizzoValido(servizio.indirizzo))
        throw Errore(u"L'indirizzo del servizio di conservazione non è un indirizzo https valido!"_s);
    QByteArray url = QUrl(servizio.indirizzo).toEncoded();
    url += (url.endsWith('/') ? "" : "/") + operazione.toLatin1() + (servizio.prova ? "?prova=1" : "?prova=0");
    for (const auto &[nome, valore] : parametri.asKeyValueRange())
        url += '&' + nome.toLatin1() + '=' + QUrl::toPercentEncoding(valore);
    return url;
}

size_t ricevi(char *dati, size_t, size_t quanti, void *dove)
{
    return static_cast<QByteArray *>(dove)->append(dati, qsizetype(quanti)).size() > rispostaMassima ? 0 : quanti;
}

int ridisegna(void *lavoro, curl_off_t, curl_off_t, curl_off_t, curl_off_t)
{
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    return !static_cast<LavoroLungo *>(lavoro)->prosegue();
}

QString identificativo(long stato, const QByteArray &risposta)
{
    const QJsonDocument letta = QJsonDocument::fromJson(risposta);
    const QString id = letta[u"id"].toString().trimmed();
    if (stato / 100 == 2 && !id.isEmpty())
        return id;
    throw ErroreServizio(int(stato), letta[u"errore"].toString(u"Il servizio non ha restituito un identificativo."_s));
}

// Without a zip it only asks. No redirection is followed: it would take the login elsewhere.
QString chiama(const Servizio &servizio, const QByteArray &url, const QByteArray &zip = {})
{
    const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> testata(
        curl_slist_append(nullptr, "Content-Type: application/zip"), &curl_slist_free_all);
    std::array<char, CURL_ERROR_SIZE> dettaglio{};
    QByteArray risposta;
    LavoroLungo lavoro(u"Collegamento con il servizio di conservazione"_s);
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), &curl_easy_cleanup);
    const auto imposta = [&curl](CURLoption opzione, auto valore) {
        if (const CURLcode esito = curl_easy_setopt(curl.get(), opzione, valore); esito != CURLE_OK)
            throw ErroreServizio(esito, QString::fromUtf8(curl_easy_strerror(esito)));
    };
    imposta(CURLOPT_URL, url.constData());
    imposta(CURLOPT_USERNAME, servizio.utente.toUtf8().constData());
    imposta(CURLOPT_PASSWORD, servizio.password.toUtf8().constData());
    imposta(CURLOPT_NOSIGNAL, 1L);
    imposta(CURLOPT_NOPROXY, QByteArray("localhost,127.0.0.1," + qgetenv("no_proxy")).constData());
    imposta(CURLOPT_CONNECTTIMEOUT, secondiPerCollegarsi);
    imposta(CURLOPT_LOW_SPEED_LIMIT, 1L);
    imposta(CURLOPT_LOW_SPEED_TIME, secondiDiSilenzio);
    imposta(CURLOPT_WRITEFUNCTION, &ricevi);
    imposta(CURLOPT_WRITEDATA, &risposta);
    imposta(CURLOPT_XFERINFOFUNCTION, &ridisegna);
    imposta(CURLOPT_XFERINFODATA, &lavoro);
    imposta(CURLOPT_NOPROGRESS, 0L);
    imposta(CURLOPT_ERRORBUFFER, dettaglio.data());
    if (const QByteArray autorita = qgetenv("SSL_CERT_FILE"); !autorita.isEmpty())
        imposta(CURLOPT_CAINFO, autorita.constData());
    if (!zip.isEmpty()) {
        imposta(CURLOPT_HTTPHEADER, testata.get());
        imposta(CURLOPT_POSTFIELDS, zip.constData());
        imposta(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(zip.size()));
    }
    const CURLcode esito = curl_easy_perform(curl.get());
    if (esito == CURLE_ABORTED_BY_CALLBACK)
        throw Interrotto(u"Operazione interrotta: il servizio di conservazione non ha ancora risposto."_s);
    if (esito != CURLE_OK)
        throw ErroreServizio(esito,
                             u"Il collegamento con il servizio di conservazione non è riuscito (%1)."_s.arg(
                                 QString::fromUtf8(dettaglio[0] ? dettaglio.data() : curl_easy_strerror(esito))));
    long stato = 0;
    curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &stato);
    return identificativo(stato, risposta);
}

} // namespace

bool indirizzoValido(const QString &indirizzo)
{
    const QUrl url(indirizzo, QUrl::StrictMode);
    return url.scheme() == u"https" && !url.host().isEmpty() && !url.hasQuery() && !url.hasFragment();
}

QString ErroreServizio::pacchettoPresente() const
{
    static const QRegularExpression forma(u"id pacchetto:(.*?)\\. id documento:"_s,
                                          QRegularExpression::CaseInsensitiveOption);
    return descrizione.contains(u"documento già presente"_s, Qt::CaseInsensitive)
               ? forma.match(descrizione).captured(1).trimmed()
               : QString();
}

QString Servizio::versa(const QString &zip, bool firmato, const QString &formatoFirma) const
{
    const Parametri firma{{u"firmato"_s, QString::number(firmato)}, {u"formato"_s, formatoFirma}};
    return chiama(*this, urlDi(*this, u"pacchetti"_s, firma), leggiFile(zip));
}

QString Servizio::RecuperaIdDoc(const QString &codiceEnte, const QString &Ricerca) const
{
    return chiama(*this, urlDi(*this, u"documenti"_s, {{u"ente"_s, codiceEnte}, {u"ricerca"_s, Ricerca}}));
}

} // namespace Conservazione
