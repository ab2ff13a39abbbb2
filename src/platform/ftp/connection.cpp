#include "platform/ftp/connection.h"

#include "platform/values/long_work.h"

namespace {

template<class M> M *nuova(M *(*crea)())
{
    static const CURLcode avviato = curl_global_init(CURL_GLOBAL_DEFAULT);
    M *maniglia = avviato == CURLE_OK ? crea() : nullptr;
    if (!maniglia)
        throw Errore(u"Impossibile avviare il componente FTP."_s);
    return maniglia;
}

QByteArray urlDi(const AccessoFtp &accesso, bool implicita)
{
    QUrl url;
    url.setScheme(implicita ? u"ftps"_s : u"ftp"_s);
    url.setHost(accesso.ServerFTP.contains(u"://") ? QUrl(accesso.ServerFTP).host() : accesso.ServerFTP);
    if (accesso.Porta > 0)
        url.setPort(accesso.Porta);
    if (!url.isValid() || url.host().isEmpty())
        throw Errore(u"Il nome o la porta del server FTP '%1' non sono validi."_s.arg(accesso.ServerFTP));
    return url.toEncoded() + '/';
}

size_t accoda(char *dati, size_t, size_t quanti, void *dove)
{
    static_cast<QByteArray *>(dove)->append(dati, qsizetype(quanti));
    return quanti;
}

size_t preleva(char *dati, size_t, size_t quanti, void *da)
{
    return size_t(static_cast<QBuffer *>(da)->read(dati, qint64(quanti)));
}

// After these the server is still there.
bool soloRifiutata(CURLcode esito)
{
    return esito == CURLE_REMOTE_FILE_NOT_FOUND || esito == CURLE_REMOTE_ACCESS_DENIED || esito == CURLE_UPLOAD_FAILED
           || esito == CURLE_FTP_COULDNT_RETR_FILE || esito == CURLE_QUOTE_ERROR;
}

} // namespace

template<class V> void ConnessioneFtp::imposta(CURLoption opzione, V valore)
{
    if (const CURLcode esito = curl_easy_setopt(m_curl.get(), opzione, valore); esito != CURLE_OK)
        throw Errore(QString::fromUtf8(curl_easy_strerror(esito)));
}

ConnessioneFtp::ConnessioneFtp(const AccessoFtp &accesso, Cifratura cifratura, std::chrono::seconds attesa)
    : m_motore(nuova(&curl_multi_init), &curl_multi_cleanup),
      m_curl(nuova(&curl_easy_init), &curl_easy_cleanup),
      m_url(urlDi(accesso, cifratura == Cifratura::Implicita))
{
    imposta(CURLOPT_NOSIGNAL, 1L);
    imposta(CURLOPT_PROXY, ""); // a proxy for the web is none for FTP
    imposta(CURLOPT_FTP_FILEMETHOD, long(CURLFTPMETHOD_NOCWD));
    for (const CURLoption limite : {CURLOPT_CONNECTTIMEOUT, CURLOPT_SERVER_RESPONSE_TIMEOUT, CURLOPT_LOW_SPEED_TIME})
        imposta(limite, long(attesa.count()));
    imposta(CURLOPT_LOW_SPEED_LIMIT, 1L);
    if (cifratura != Cifratura::Nessuna)
        imposta(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    if (const QByteArray autorita = qgetenv("SSL_CERT_FILE"); !autorita.isEmpty())
        imposta(CURLOPT_CAINFO, autorita.constData());
    imposta(CURLOPT_USERNAME, accesso.Username.toUtf8().constData());
    imposta(CURLOPT_PASSWORD, accesso.Password.toUtf8().constData());
    imposta(CURLOPT_ERRORBUFFER, m_dettaglio.data());
    imposta(CURLOPT_HEADERFUNCTION, &accoda);
    imposta(CURLOPT_HEADERDATA, &m_risposte);
    imposta(CURLOPT_WRITEFUNCTION, &accoda);
    imposta(CURLOPT_WRITEDATA, &m_dati.buffer());
    imposta(CURLOPT_READFUNCTION, &preleva);
    imposta(CURLOPT_READDATA, &m_dati);

    esegui(Richiesta::Comandi, m_cartella);
    const char *iniziale = nullptr;
    if (curl_easy_getinfo(m_curl.get(), CURLINFO_FTP_ENTRY_PATH, &iniziale) == CURLE_OK && iniziale)
        m_cartella = intero(QString::fromUtf8(iniziale));
}

QString ConnessioneFtp::intero(const QString &percorso) const
{
    // A line break would end the command and begin another.
    if (std::ranges::any_of(percorso, [](QChar carattere) { return carattere < u' '; }))
        throw Errore(u"Il nome del file remoto non è valido."_s);
    return QDir::cleanPath(percorso.startsWith(u'/') ? percorso : m_cartella + u'/' + percorso);
}

void ConnessioneFtp::esegui(Richiesta richiesta, const QString &percorso)
{
    imposta(CURLOPT_URL, QByteArray(m_url + QUrl::toPercentEncoding(percorso)).constData());
    imposta(CURLOPT_UPLOAD, long(richiesta == Richiesta::Invio));
    imposta(CURLOPT_NOBODY, long(richiesta == Richiesta::Comandi));
    imposta(CURLOPT_DIRLISTONLY, long(richiesta == Richiesta::Elenco));
    m_risposte.clear();
    if (richiesta != Richiesta::Invio)
        m_dati.buffer().clear();
    const CURLcode esito = trasferisci();
    if (esito == CURLE_OK)
        return;
    m_caduta = !soloRifiutata(esito);
    if (esito == CURLE_ABORTED_BY_CALLBACK)
        throw Errore(u"Il collegamento al server FTP è stato interrotto."_s);
    throw Errore(QString::fromUtf8(m_dettaglio[0] ? m_dettaglio.data() : curl_easy_strerror(esito)));
}

// Left to itself, libcurl sleeps a second before it opens many a data channel.
CURLcode ConnessioneFtp::trasferisci()
{
    constexpr int millisecondi = 5;
    CURLM *motore = m_motore.get();
    int inCorso = 0;
    CURLMcode stato = curl_multi_add_handle(motore, m_curl.get());
    LavoroLungo attesa(u"In attesa del server FTP ..."_s);
    while (stato == CURLM_OK && curl_multi_perform(motore, &inCorso) == CURLM_OK && inCorso > 0 && attesa.prosegue())
        stato = curl_multi_poll(motore, nullptr, 0, millisecondi, nullptr);
    const bool lasciato = inCorso > 0;
    const CURLMsg *fine = curl_multi_info_read(motore, &inCorso);
    const CURLcode esito = fine ? fine->data.result : lasciato ? CURLE_ABORTED_BY_CALLBACK : CURLE_FAILED_INIT;
    curl_multi_remove_handle(motore, m_curl.get());
    return esito;
}

QString ConnessioneFtp::risposta(const QStringList &comandi)
{
    curl_slist *elenco = nullptr;
    const auto allaFine = qScopeGuard([&] {
        curl_easy_setopt(m_curl.get(), CURLOPT_QUOTE, nullptr);
        curl_slist_free_all(elenco);
    });
    for (const QString &comando : comandi) // without the star, libcurl hangs up on a refusal
        elenco = curl_slist_append(elenco, QByteArray('*' + comando.toUtf8()).constData());
    imposta(CURLOPT_QUOTE, elenco);
    esegui(Richiesta::Comandi, u"/"_s);
    return QString::fromUtf8(m_risposte).trimmed().section(u'\n', -1);
}

void ConnessioneFtp::ordina(const QStringList &comandi)
{
    if (const QString ultima = risposta(comandi); !ultima.startsWith(u'2'))
        throw Errore(ultima);
}

QByteArray ConnessioneFtp::ricevi(const QString &file)
{
    esegui(Richiesta::Ricezione, intero(file));
    return m_dati.data();
}

void ConnessioneFtp::invia(const QByteArray &contenuto, const QString &file)
{
    m_dati.setData(contenuto);
    m_dati.open(QIODevice::ReadOnly);
    const auto allaFine = qScopeGuard([this] { m_dati.close(); });
    esegui(Richiesta::Invio, intero(file));
}

std::optional<qint64> ConnessioneFtp::dimensione(const QString &file)
{
    const QString ultima = risposta({u"TYPE I"_s, u"SIZE "_s + intero(file)});
    return ultima.startsWith(u"213 ") ? std::optional(ultima.mid(4).toLongLong()) : std::nullopt;
}

void ConnessioneFtp::elimina(const QString &file)
{
    ordina({u"DELE "_s + intero(file)});
}

void ConnessioneFtp::rinomina(const QString &file, const QString &nuovo)
{
    ordina({u"RNFR "_s + intero(file), u"RNTO "_s + intero(nuovo)});
}

void ConnessioneFtp::entra(const QString &cartella)
{
    ordina({u"CWD "_s + intero(cartella)});
    m_cartella = intero(cartella);
}

void ConnessioneFtp::creaCartella(const QString &cartella)
{
    ordina({u"MKD "_s + intero(cartella)});
}

QStringList ConnessioneFtp::elenca()
{
    esegui(Richiesta::Elenco, m_cartella.endsWith(u'/') ? m_cartella : m_cartella + u'/');
    QStringList nomi;
    for (const QString &riga : QString::fromUtf8(m_dati.data()).remove(u'\r').split(u'\n', Qt::SkipEmptyParts))
        nomi << riga.section(u'/', -1); // some servers put the folder in front
    return nomi;
}
