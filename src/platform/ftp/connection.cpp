#include "platform/ftp/connection.h"

#include "platform/values/long_work.h"

#include <QBuffer>

namespace {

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

// A server that has waited too long for a file or a command says so and hangs up; libcurl takes that for the answer to
// the next command. Without a new connection, a data channel included, nothing has been sent yet.
bool eraStanco(const Trasferimento &trasferimento)
{
    return trasferimento.notizia<long>(CURLINFO_RESPONSE_CODE) == 421
           && trasferimento.notizia<long>(CURLINFO_NUM_CONNECTS) == 0;
}

} // namespace

ConnessioneFtp::ConnessioneFtp(const AccessoFtp &accesso, Cifratura cifratura, std::chrono::seconds attesa)
    : m_trasferimento(attesa), m_url(urlDi(accesso, cifratura == Cifratura::Implicita))
{
    m_trasferimento.imposta(CURLOPT_PROXY, ""); // a proxy for the web is none for FTP
    m_trasferimento.imposta(CURLOPT_FTP_FILEMETHOD, long(CURLFTPMETHOD_NOCWD));
    if (cifratura != Cifratura::Nessuna)
        m_trasferimento.imposta(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    m_trasferimento.accedi(accesso.Username, accesso.Password);
    m_trasferimento.imposta(CURLOPT_READFUNCTION, &preleva);

    esegui(Richiesta::Comandi, m_cartella);
    if (const auto *iniziale = m_trasferimento.notizia<const char *>(CURLINFO_FTP_ENTRY_PATH))
        m_cartella = intero(QString::fromUtf8(iniziale));
}

QString ConnessioneFtp::intero(const QString &percorso) const
{
    // A line break would end the command and begin another.
    if (std::ranges::any_of(percorso, [](QChar carattere) { return carattere < u' '; }))
        throw Errore(u"Il nome del file remoto non è valido."_s);
    return QDir::cleanPath(percorso.startsWith(u'/') ? percorso : m_cartella + u'/' + percorso);
}

Trasferimento::Risposta ConnessioneFtp::esegui(Richiesta richiesta, const QString &percorso)
{
    m_trasferimento.imposta(CURLOPT_URL, QByteArray(m_url + QUrl::toPercentEncoding(percorso)).constData());
    m_trasferimento.imposta(CURLOPT_UPLOAD, long(richiesta == Richiesta::Invio));
    m_trasferimento.imposta(CURLOPT_NOBODY, long(richiesta == Richiesta::Comandi));
    m_trasferimento.imposta(CURLOPT_DIRLISTONLY, long(richiesta == Richiesta::Elenco));
    LavoroLungo attesa(u"In attesa del server FTP ..."_s);
    Trasferimento::Risposta risposta;
    do {
        risposta = m_trasferimento.esegui([&attesa] { return attesa.prosegue(); });
    } while (eraStanco(m_trasferimento));
    m_caduta = risposta.esito != CURLE_OK && !soloRifiutata(risposta.esito);
    if (risposta.esito == CURLE_ABORTED_BY_CALLBACK)
        throw Errore(u"Il collegamento al server FTP è stato interrotto."_s);
    if (risposta.esito != CURLE_OK)
        throw Errore(risposta.dettaglio);
    return risposta;
}

QString ConnessioneFtp::risposta(const QStringList &comandi)
{
    curl_slist *elenco = nullptr;
    const auto allaFine = qScopeGuard([&] {
        m_trasferimento.imposta(CURLOPT_QUOTE, nullptr);
        curl_slist_free_all(elenco);
    });
    for (const QString &comando : comandi) // without the star, libcurl hangs up on a refusal
        elenco = curl_slist_append(elenco, QByteArray('*' + comando.toUtf8()).constData());
    m_trasferimento.imposta(CURLOPT_QUOTE, elenco);
    return QString::fromUtf8(esegui(Richiesta::Comandi, u"/"_s).righe).trimmed().section(u'\n', -1);
}

void ConnessioneFtp::ordina(const QStringList &comandi)
{
    if (const QString ultima = risposta(comandi); !ultima.startsWith(u'2'))
        throw Errore(ultima);
}

QByteArray ConnessioneFtp::ricevi(const QString &file)
{
    return esegui(Richiesta::Ricezione, intero(file)).dati;
}

void ConnessioneFtp::invia(const QByteArray &contenuto, const QString &file)
{
    QBuffer dati;
    dati.setData(contenuto);
    dati.open(QIODevice::ReadOnly);
    m_trasferimento.imposta(CURLOPT_READDATA, &dati);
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
    const QString cartella = m_cartella.endsWith(u'/') ? m_cartella : m_cartella + u'/';
    QStringList nomi;
    for (const QString &riga :
         QString::fromUtf8(esegui(Richiesta::Elenco, cartella).dati).remove(u'\r').split(u'\n', Qt::SkipEmptyParts))
        nomi << riga.section(u'/', -1); // some servers put the folder in front
    return nomi;
}
