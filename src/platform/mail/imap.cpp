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

// One that can't be read keeps nobody from seeing the others.
Messaggio intestazioniDi(const QByteArray &blocco)
try {
    return blocco.trimmed().isEmpty() ? Messaggio() : Messaggio::leggi(blocco);
} catch (const Errore &errore) {
    return {.oggetto = QString::fromUtf8(errore.what())};
}

} // namespace

Imap::Imap(const Server &server) : m_connessione(u"imap"_s, server)
{
    m_connessione.imposta(CURLOPT_BUFFERSIZE, 512L << 10); // libcurl cuts a line that is longer
}

// libcurl's own way of fetching marks a message as read. Of our commands it hands over the lines as they came,
// but no more than 300 KB of them: so everything is asked for in portions.
std::vector<Imap::Risposta> Imap::chiedi(const QString &cartella, const QString &comando, const QString &attese,
                                         LavoroLungo &lavoro, int fatti)
{
    static const QRegularExpression annuncio(uR"(\{(\d+)\}$)"_s);
    const QRegularExpression attesa(uR"(^\* (\d+ )?%1\b)"_s.arg(attese), QRegularExpression::CaseInsensitiveOption);
    const QByteArray righe = m_connessione
                                 .esegui(QString::fromLatin1(QUrl::toPercentEncoding(inUtf7(cartella))),
                                         comando.toLatin1(), [&] { return lavoro.prosegue(fatti); })
                                 .righe;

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
            risposta.blocco = righe.mid(da, lunghezza);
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
    constexpr int perRichiesta = 50;
    const QStringList uid = cerca(cartella, dal);
    LavoroLungo lavoro(u"Lettura dell'elenco dei messaggi"_s, int(uid.size()));
    std::vector<Voce> voci;
    for (qsizetype da = 0; da < uid.size(); da += perRichiesta) {
        const QString comando =
            u"UID FETCH "_s + uid.mid(da, perRichiesta).join(u',')
            + u" (UID INTERNALDATE BODY.PEEK[HEADER.FIELDS (FROM TO CC SUBJECT DATE MESSAGE-ID)])"_s;
        for (const Risposta &risposta : chiedi(cartella, comando, u"FETCH"_s, lavoro, int(da))) {
            if (const QDateTime ricevuto = ricevutoDi(risposta.testo);
                ricevuto.isValid()) // else news of a changed flag
                voci.push_back({uidDi(risposta.testo), ricevuto, intestazioniDi(risposta.blocco)});
        }
    }
    return voci;
}

QByteArray Imap::messaggio(const QString &cartella, qint64 uid)
{
    constexpr int perRichiesta = 256 << 10;
    LavoroLungo lavoro(u"Lettura del messaggio"_s);
    QByteArray eml;
    for (qsizetype da = 0; eml.size() == da; da += perRichiesta) {
        const std::vector<Risposta> risposte =
            chiedi(cartella, u"UID FETCH %1 (UID BODY.PEEK[]<%2.%3>)"_s.arg(uid).arg(da).arg(perRichiesta), u"FETCH"_s,
                   lavoro);
        const auto sua = std::ranges::find_if(risposte, [uid](const Risposta &risposta) {
            return uidDi(risposta.testo) == uid && risposta.testo.contains(u"BODY[]", Qt::CaseInsensitive);
        });
        if (sua == risposte.end() || sua->testo.contains(u" NIL"))
            throw ErroreServer(u"Il messaggio non è più sul server di posta."_s);
        eml += sua->blocco;
    }
    return eml;
}

} // namespace Posta
