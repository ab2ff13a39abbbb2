/*
 * Sends a package to the preservation service or asks it for a document's identifier, both over
 * HTTPS. The two public calls build a URL with urlDi and pass it to chiama, which runs the
 * transfer and leaves the answer to identificativo. What comes back is an identifier or an
 * exception: Interrotto when the user stops, ErroreServizio when the connection or the service
 * fails.
 */
#include "platform/preservation/service.h"

#include "platform/transfer/transfer.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"

#include <QJsonDocument>

namespace Conservazione {

namespace {

constexpr std::chrono::minutes silenzio(5);
constexpr qsizetype rispostaMassima = 1 << 20;

using Parametri = QMap<QString, QString>;

// Since prova opens the query, the other parameters can all begin with an ampersand. They follow
// in the map's key order, and their values are encoded, so an ampersand within one does not split
// it. Names go in as they are and must be plain ASCII.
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

// The status is divided as a whole number, so 200 to 299 pass. An id that is missing, blank or not
// a JSON string is an error even then, and a body that is not JSON leads to the standard message.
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
    // libcurl keeps the pointer to this list without copying it. Declared before the request, it
    // is freed after it.
    const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> testata(
        curl_slist_append(nullptr, "Content-Type: application/zip"), &curl_slist_free_all);
    Trasferimento richiesta(silenzio, rispostaMassima);
    richiesta.imposta(CURLOPT_URL, url.constData());
    // This option replaces the environment's no_proxy, which is therefore added to the local
    // names.
    richiesta.imposta(CURLOPT_NOPROXY, QByteArray("localhost,127.0.0.1," + qgetenv("no_proxy")).constData());
    richiesta.accedi(servizio.utente, servizio.password);
    if (!zip.isEmpty()) {
        richiesta.imposta(CURLOPT_HTTPHEADER, testata.get());
        // Setting the body makes the request a POST. The bytes are not copied, so the zip must
        // last until esegui returns, and the size is given because a zip may contain zero bytes.
        richiesta.imposta(CURLOPT_POSTFIELDS, zip.constData());
        richiesta.imposta(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(zip.size()));
    }
    LavoroLungo lavoro(u"Collegamento con il servizio di conservazione"_s);
    const Trasferimento::Risposta risposta = richiesta.esegui([&lavoro] { return lavoro.prosegue(); });
    if (risposta.esito == CURLE_ABORTED_BY_CALLBACK)
        throw Interrotto(u"Operazione interrotta: il servizio di conservazione non ha ancora risposto."_s);
    if (risposta.esito != CURLE_OK)
        throw ErroreServizio(
            risposta.esito,
            u"Il collegamento con il servizio di conservazione non è riuscito (%1)."_s.arg(risposta.dettaglio));
    return identificativo(richiesta.notizia<long>(CURLINFO_RESPONSE_CODE), risposta.dati);
}

} // namespace

// Query and fragment are refused because urlDi appends the operation and its own query to the end
// of the address.
bool indirizzoValido(const QString &indirizzo)
{
    const QUrl url(indirizzo, QUrl::StrictMode);
    return url.scheme() == u"https" && !url.host().isEmpty() && !url.hasQuery() && !url.hasFragment();
}

// The match stops at the first ". id documento:", so an identifier may itself contain dots: "id
// pacchetto: a.1. id documento: 7" gives a.1. Other complaints, or a text of another form, give an
// empty string.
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
