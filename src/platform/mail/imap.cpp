#include "platform/mail/imap.h"

#include <QStringEncoder>

namespace Posta {
namespace {

// The names of folders are in IMAP's own UTF-7: "Novit&AOA-" is "Novità".
QString daUtf7(const QString &nome)
{
    QStringList tratti = nome.split(u'&');
    for (QString &tratto : tratti | std::views::drop(1)) {
        const QByteArray cifre = tratto.section(u'-', 0, 0).toLatin1().replace(',', '/');
        const QString lettere = QStringDecoder(QStringDecoder::Utf16BE)(QByteArray::fromBase64(cifre));
        tratto = (cifre.isEmpty() ? u"&"_s : lettere) + tratto.section(u'-', 1);
    }
    return tratti.join(QString());
}

QString inUtf7(QString nome)
{
    static const QRegularExpression nonAscii(u"[^ -~]+"_s);
    nome.replace(u'&', u"&-"_s);
    for (auto trovato = nonAscii.match(nome); trovato.hasMatch(); trovato = nonAscii.match(nome)) {
        const QByteArray lettere = QStringEncoder(QStringEncoder::Utf16BE)(trovato.captured());
        const QByteArray cifre = lettere.toBase64(QByteArray::OmitTrailingEquals).replace('/', ',');
        nome.replace(trovato.capturedStart(), trovato.capturedLength(), u'&' + QString::fromLatin1(cifre) + u'-');
    }
    return nome;
}

QString nellIndirizzo(const QString &cartella)
{
    return QString::fromLatin1(QUrl::toPercentEncoding(inUtf7(cartella)));
}

QString estratto(const QString &testo, const QString &forma)
{
    return QRegularExpression(forma, QRegularExpression::CaseInsensitiveOption).match(testo).captured(1);
}

qint64 uidDi(const QString &risposta)
{
    static const QRegularExpression uid(uR"([( ]UID (\d+))"_s, QRegularExpression::CaseInsensitiveOption);
    return uid.match(risposta).captured(1).toLongLong();
}

// " 5-Mar-2024 15:45:10 +0100"
QDateTime ricevutoDi(const QString &risposta)
{
    static const QRegularExpression data(uR"re(INTERNALDATE " ?(\d+)-(\w+)-([^"]+)")re"_s,
                                         QRegularExpression::CaseInsensitiveOption);
    return QDateTime::fromString(data.match(risposta).capturedTexts().mid(1).join(u' '), Qt::RFC2822Date).toLocalTime();
}

// They come in two parts, each with an empty line at its end. One that can't be read keeps nobody from seeing the
// others.
Messaggio intestazioniDi(QByteArray blocco)
try {
    blocco = blocco.replace("\r\n\r\n", "\r\n").trimmed();
    return blocco.isEmpty() ? Messaggio() : Messaggio::leggi(blocco);
} catch (const Errore &errore) {
    return {.oggetto = QString::fromUtf8(errore.what())};
}

} // namespace

Imap::Imap(const Server &server) : m_connessione(u"imap"_s, server) { }

// Of our commands libcurl hands over the lines as they came, but no more than 300 KB of them: so a list is asked for in
// portions. With each line that begins with an asterisk it counts again what its buffer holds, and it cuts a line that
// is longer than that: the found messages are one line, the folders many short ones.
std::vector<Imap::Risposta> Imap::chiedi(const QString &cartella, const QString &comando, const QString &attese,
                                         LavoroLungo &lavoro, int fatti)
{
    static const QRegularExpression annuncio(uR"(\{(\d+)\}$)"_s);
    const QRegularExpression attesa(uR"(^\* (\d+ )?%1\b)"_s.arg(attese), QRegularExpression::CaseInsensitiveOption);
    try {
        m_connessione.imposta(CURLOPT_BUFFERSIZE, (attese == u"SEARCH" ? 512L : attese == u"LIST" ? 1L : 8L) << 10);
    } catch (const Errore &) { // the last request didn't find the server, and left its buffer to this one
    }
    const QByteArray righe =
        m_connessione.esegui(nellIndirizzo(cartella), comando.toLatin1(), [&] { return lavoro.prosegue(fatti); }).righe;

    std::vector<Risposta> risposte;
    Risposta risposta;
    for (qsizetype da = 0, fine = 0; (fine = righe.indexOf('\n', da)) >= 0;) {
        const QString riga = QString::fromUtf8(righe.mid(da, fine - da)).trimmed();
        risposta.testo += riga + u' ';
        da = fine + 1;
        if (const auto segue = annuncio.match(riga); segue.hasMatch()) {
            const qsizetype lunghezza = segue.captured(1).toLongLong();
            if (lunghezza >= righe.size() - da)
                throw ErroreServer(u"La risposta del server di posta è incompleta."_s);
            risposta.blocco += righe.mid(da, lunghezza);
            da += lunghezza;
        } else if (Risposta intera = std::exchange(risposta, {}); attesa.match(intera.testo).hasMatch()) {
            risposte.push_back(std::move(intera));
        }
    }
    return risposte;
}

QStringList Imap::cartelle()
{
    static const QRegularExpression protetto(uR"(\\(.))"_s);
    QStringList nomi;
    LavoroLungo lavoro(u"Collegamento al server di posta"_s);
    chiedi({}, u"NOOP"_s, u"OK"_s, lavoro); // or the login would be read with the small buffer
    for (const Risposta &risposta : chiedi({}, u"LIST \"\" *"_s, u"LIST"_s, lavoro)) {
        QString nome = estratto(risposta.testo, uR"re(\) (?:NIL|"\\?.") "?(.*?)"? $)re"_s).replace(protetto, u"\\1"_s);
        if (!risposta.testo.section(u')', 0, 0).contains(u"\\Noselect", Qt::CaseInsensitive))
            nomi << daUtf7(risposta.blocco.isEmpty() ? nome : QString::fromUtf8(risposta.blocco));
    }
    return nomi;
}

QStringList Imap::cerca(const QString &cartella, QDate dal)
{
    const QString criterio = dal.isValid() ? u"SINCE "_s + QLocale::c().toString(dal, u"d-MMM-yyyy") : u"ALL"_s;
    QStringList uid;
    LavoroLungo lavoro(u"Ricerca dei messaggi"_s);
    for (const Risposta &risposta : chiedi(cartella, u"UID SEARCH "_s + criterio, u"SEARCH"_s, lavoro))
        uid += risposta.testo.split(u' ').filter(QRegularExpression(uR"(^\d+$)"_s));

    return uid;
}

std::vector<Imap::Voce> Imap::elenco(const QString &cartella, QDate dal)
{
    constexpr int perRichiesta = 30;
    const QStringList uid = cerca(cartella, dal);
    LavoroLungo lavoro(u"Lettura dell'elenco dei messaggi"_s, int(uid.size()));
    std::vector<Voce> voci;
    for (qsizetype da = 0; da < uid.size(); da += perRichiesta) {
        const QString comando = u"UID FETCH "_s + uid.mid(da, perRichiesta).join(u',')
                                + u" (UID INTERNALDATE BODY.PEEK[HEADER.FIELDS (FROM SUBJECT DATE MESSAGE-ID)]<0.3000>"
                                  " BODY.PEEK[HEADER.FIELDS (TO)]<0.500>)"_s;
        for (const Risposta &risposta : chiedi(cartella, comando, u"FETCH"_s, lavoro, int(da))) {
            if (const QDateTime ricevuto = ricevutoDi(risposta.testo);
                ricevuto.isValid()) // else news of a changed flag
                voci.push_back({uidDi(risposta.testo), ricevuto, intestazioniDi(risposta.blocco)});
        }
    }
    return voci;
}

// Fetched by libcurl's own command, so that it comes as a file. That marks a message as read, unless its folder is open
// for reading only.
QByteArray Imap::messaggio(const QString &cartella, qint64 uid)
{
    const QString nome = inUtf7(cartella)
                             .replace(u'\\', uR"(\\)"_s)
                             .replace(u'"', uR"(\")"_s)
                             .replace(u'%', u"%25"_s); // libcurl decodes it
    LavoroLungo lavoro(u"Lettura del messaggio"_s);
    chiedi(cartella, u"EXAMINE \"%1\""_s.arg(nome), u"OK"_s, lavoro);
    return m_connessione
        .esegui(nellIndirizzo(cartella) + u";UID=%1"_s.arg(uid), {}, [&lavoro] { return lavoro.prosegue(); })
        .dati;
}

} // namespace Posta
