#include "platform/mail/smtp.h"

#include "platform/values/long_work.h"

#include <QBuffer>

#include <atomic>

namespace Posta {
namespace {

constexpr long secondiPerCongedarsi = 10;

// What matters of the talk with the server. The login is never kept.
struct Colloquio
{
    const curl_slist *lista = nullptr; // of recipients, who are named to the server in this order
    const curl_slist *prossimo = nullptr;
    QString destinatario; // of the last command, when that was RCPT
    QString rifiutato;
    QString rifiuto; // the last answer that said no
    bool continua = false; // its answer has further lines
    bool congedato = false;
    bool aspettaIlTesto = false; // its last answer; another one follows when it has the message

    void comando(const QByteArray &riga)
    {
        destinatario.clear();
        if (riga.startsWith("MAIL FROM:")) {
            prossimo = lista;
        } else if (riga.startsWith("RCPT TO:") && prossimo) { // where a domain with accents stands as "xn--..."
            destinatario = QString::fromUtf8(prossimo->data).section(u'>', 0, 0).sliced(1);
            prossimo = prossimo->next;
        }
    }
    void risposta(const QByteArray &riga)
    {
        congedato = riga.startsWith("221");
        aspettaIlTesto = riga.startsWith("354");
        if (riga.startsWith('4') || riga.startsWith('5')) {
            const QString testo = QString::fromUtf8(riga).trimmed();
            rifiuto = continua ? rifiuto + u' ' + testo.mid(4) : testo;
            rifiutato = destinatario;
        }
        continua = riga.mid(3, 1) == "-";
    }

    static int ascolta(CURL *, curl_infotype tipo, char *dati, size_t quanti, void *colloquio)
    {
        if (tipo == CURLINFO_HEADER_OUT)
            static_cast<Colloquio *>(colloquio)->comando(QByteArray(dati, qsizetype(quanti)));
        else if (tipo == CURLINFO_HEADER_IN)
            static_cast<Colloquio *>(colloquio)->risposta(QByteArray(dati, qsizetype(quanti)));
        return 0;
    }
    // Until what it returns goes.
    auto segui(Connessione &smtp)
    {
        smtp.imposta(CURLOPT_DEBUGFUNCTION, &ascolta);
        smtp.imposta(CURLOPT_DEBUGDATA, this);
        smtp.imposta(CURLOPT_VERBOSE, 1L);
        return qScopeGuard([&smtp] { smtp.imposta(CURLOPT_VERBOSE, 0L); });
    }
};

// A message on its way. The user can stop it until its last byte has left: after that the server may deliver it, and
// only its answer tells.
class Partenza
{
public:
    explicit Partenza(const QByteArray &eml)
    {
        m_testo.setData(eml);
        m_testo.open(QIODevice::ReadOnly);
    }

    // In libcurl's thread.
    static size_t fornisci(char *dove, size_t, size_t quanti, void *partenza)
    {
        Partenza &sua = *static_cast<Partenza *>(partenza);
        const qint64 letti = std::max<qint64>(0, sua.m_testo.read(dove, qint64(quanti)));
        return !sua.m_testo.atEnd() || sua.diventa(Partito) ? size_t(letti) : CURL_READFUNC_ABORT;
    }

    bool nonCominciata() const { return m_testo.pos() == 0; }
    bool partita() const { return m_stato == Partito; }
    const QByteArray &eml() const { return m_testo.data(); }

    bool prosegue()
    {
        if (m_stato == Partito)
            m_attesa.reset(); // its button would swallow a stop that is meant for the rest of the list
        return !m_attesa || !m_pazienza.hasExpired() || m_attesa->prosegue() || !diventa(Fermato);
    }

private:
    enum Stato { InViaggio, Partito, Fermato };

    bool diventa(Stato nuovo)
    {
        Stato prima = InViaggio;
        return m_stato.compare_exchange_strong(prima, nuovo) || prima == nuovo;
    }

    QBuffer m_testo;
    std::atomic<Stato> m_stato = InViaggio;
    const QDeadlineTimer m_pazienza{std::chrono::seconds(3)}; // or a window would flash for each message of a list
    std::optional<LavoroLungo> m_attesa{std::in_place, u"In attesa del server di posta ..."_s};
};

// RCPT is also where servers refuse the sender, or to relay at all: that says nothing against the address.
bool riguardaIndirizzo(const QString &rifiuto)
{
    static const QRegularExpression indirizzo(
        uR"(^5\d\d[ -]5\.(1\.([0-6]|10)|2\.1|4\.4)\b|^(501|55[0136])(?![ -]5\.\d))"_s);
    static const QRegularExpression altro(
        uR"(\b(sender|mittente|relay|authenticat|too many|per (hour|day)|rate limit))"_s,
        QRegularExpression::CaseInsensitiveOption);
    return rifiuto.contains(indirizzo) && !rifiuto.contains(altro);
}

bool casellaPiena(const QString &rifiuto)
{
    static const QRegularExpression piena(uR"(^[45]\d\d[ -][45]\.2\.2\b)"_s);
    return rifiuto.contains(piena);
}

// Nothing in it can end the command that it stands in.
bool spedibile(const QString &indirizzo)
{
    static const QRegularExpression forma(uR"(\A[^\x00-\x20\x7f<>,;]+@[^\x00-\x20\x7f<>,;@]+\z)"_s);
    return indirizzo.contains(forma);
}

QByteArray traParentesi(const QString &indirizzo)
{
    return '<' + indirizzo.toUtf8() + '>';
}

using Lista = std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)>;

Lista destinatariDi(const Messaggio &messaggio)
{
    Lista lista(nullptr, &curl_slist_free_all);
    for (const Indirizzo &destinatario : messaggio.a + messaggio.cc + messaggio.ccn) {
        const QString &indirizzo = destinatario.indirizzo;
        if (!spedibile(indirizzo))
            throw IndirizzoRifiutato(indirizzo, u"L'indirizzo '%1' non è valido."_s.arg(indirizzo.simplified()));
        lista.reset(curl_slist_append(lista.release(), traParentesi(indirizzo).constData()));
    }
    if (!lista)
        throw ErroreServer(u"Il messaggio non ha destinatari."_s);
    return lista;
}

[[noreturn]] void rilancia(const ErroreServer &errore, const Colloquio &colloquio)
{
    if (colloquio.rifiutato.isEmpty())
        throw ErroreServer(QString(QString::fromUtf8(errore.what()) + u'\n' + colloquio.rifiuto).trimmed());
    const QString testo =
        u"Il server di posta non accetta il destinatario %1.\n%2"_s.arg(colloquio.rifiutato, colloquio.rifiuto);
    const bool piena = casellaPiena(colloquio.rifiuto);
    if (piena || riguardaIndirizzo(colloquio.rifiuto))
        throw IndirizzoRifiutato(colloquio.rifiutato, testo, piena);
    throw ErroreServer(testo);
}

void consegna(Connessione &smtp, const Messaggio &messaggio, curl_slist *destinatari, Partenza &partenza)
{
    Colloquio colloquio{.lista = destinatari};
    smtp.imposta(CURLOPT_MAIL_FROM, traParentesi(messaggio.mittente.indirizzo).constData());
    smtp.imposta(CURLOPT_MAIL_RCPT, destinatari);
    smtp.imposta(CURLOPT_UPLOAD, 1L);
    smtp.imposta(CURLOPT_INFILESIZE_LARGE, curl_off_t(partenza.eml().size()));
    smtp.imposta(CURLOPT_READFUNCTION, &Partenza::fornisci);
    smtp.imposta(CURLOPT_READDATA, &partenza);
    const auto smetti = colloquio.segui(smtp);
    try {
        smtp.esegui({}, {}, [&partenza] { return partenza.prosegue(); });
    } catch (const ErroreServer &errore) {
        if (colloquio.aspettaIlTesto && partenza.partita())
            throw EsitoIgnoto(QString::fromUtf8(errore.what()), partenza.eml());
        rilancia(errore, colloquio);
    }
}

} // namespace

QByteArray Corriere::spedisci(const Messaggio &messaggio)
{
    if (!spedibile(messaggio.mittente.indirizzo))
        throw ErroreServer(u"L'indirizzo del mittente non è valido."_s);
    const Lista destinatari = destinatariDi(messaggio);
    const QByteArray eml = messaggio.eml();
    for (bool nuova = !m_smtp;; nuova = true) {
        if (nuova)
            m_smtp = std::make_unique<Connessione>(u"smtp"_s, m_server);
        Partenza partenza(eml);
        try {
            consegna(*m_smtp, messaggio, destinatari.get(), partenza);
            return eml;
        } catch (const IndirizzoRifiutato &) {
            throw;
        } catch (const ErroreServer &) {
            // Servers end a connection after a while, or after so many messages: that says nothing of this one.
            if (nuova || !partenza.nonCominciata())
                throw;
        }
    }
}

bool Corriere::congeda()
{
    const std::unique_ptr<Connessione> smtp = std::move(m_smtp);
    if (!smtp)
        return true;
    Colloquio colloquio;
    smtp->imposta(CURLOPT_UPLOAD, 0L);
    smtp->imposta(CURLOPT_MAIL_RCPT, nullptr);
    smtp->imposta(CURLOPT_FORBID_REUSE, 1L);
    smtp->imposta(CURLOPT_TIMEOUT, secondiPerCongedarsi);
    smtp->imposta(CURLOPT_SERVER_RESPONSE_TIMEOUT, secondiPerCongedarsi); // the other isn't for the farewell itself
    const auto smetti = colloquio.segui(*smtp);
    try {
        smtp->esegui({}, "NOOP");
    } catch (const ErroreServer &) {
        return false;
    }
    return colloquio.congedato;
}

} // namespace Posta
