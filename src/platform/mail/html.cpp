#include "platform/mail/html.h"

#include "platform/values/ansi.h"
#include "platform/values/error.h"
#include "platform/values/files.h"

#include <QMimeDatabase>

namespace Posta {
namespace {

// Gives every picture the source that the function makes of its present one.
QString conSorgenti(const QString &html, const std::function<QString(const QString &)> &nuova)
{
    static const QRegularExpression immagine(uR"re(<img\b[^>]*?\s(src\s*=\s*(?|"([^"]*)"|'([^']*)'|([^\s>]+))))re"_s,
                                             QRegularExpression::CaseInsensitiveOption);
    QString risultato;
    qsizetype fatto = 0;
    for (const QRegularExpressionMatch &trovata : immagine.globalMatch(html)) {
        const QString sorgente = trovata.captured(2).trimmed().replace(u"&amp;"_s, u"&"_s);
        risultato +=
            html.mid(fatto, trovata.capturedStart(1) - fatto) + u"src=\""_s + nuova(sorgente).toHtmlEscaped() + u'"';
        fatto = trovata.capturedEnd(1);
    }
    return risultato + html.mid(fatto);
}

// Empty for a source that is no file.
QString fileDi(const QString &sorgente, const QString &cartella)
{
    const QUrl url(sorgente);
    if (url.isLocalFile())
        return url.toLocalFile();
    if (sorgente.isEmpty() || sorgente.startsWith(u"//") || !url.scheme().isEmpty())
        return {};
    const QString letterale = QDir(cartella).absoluteFilePath(sorgente);
    return QFileInfo::exists(letterale) ? letterale : QDir(cartella).absoluteFilePath(url.path());
}

Allegato immagineDa(const QString &percorso)
{
    // By its content: a name says nothing.
    const QString tipo = QMimeDatabase().mimeTypeForFile(percorso, QMimeDatabase::MatchContent).name();
    if (!QFileInfo(percorso).isFile() || !tipo.startsWith(u"image/"))
        throw Errore(u"Il file %1 manca o non è un'immagine."_s.arg(percorso));
    Allegato immagine = Allegato::daFile(percorso);
    immagine.tipo = tipo;
    immagine.cid =
        QString::fromLatin1(QCryptographicHash::hash(immagine.dati, QCryptographicHash::Sha1).toHex()) + u"@immagine"_s;
    return immagine;
}

QString urlDi(const QString &percorso)
{
    return QUrl::fromLocalFile(percorso).toString(QUrl::FullyEncoded);
}

} // namespace

QString leggiPagina(const QString &percorso)
{
    const QByteArray dati = leggiFile(percorso);
    QStringDecoder decodifica = QStringDecoder::decoderForHtml(dati);
    QString html = decodifica.isValid() ? decodifica(dati) : QString();
    if (!decodifica.isValid() || decodifica.hasError())
        html = daAnsi(dati);
    return conSorgenti(html, [&](const QString &sorgente) {
        const QString file = fileDi(sorgente, QFileInfo(percorso).absolutePath());
        return file.isEmpty() ? sorgente : urlDi(file);
    });
}

void salvaHtml(const QString &html, const QString &percorso)
{
    // The mark holds over whatever character set the page still names.
    scriviFile(percorso, "\xef\xbb\xbf" + html.toUtf8());
}

QString pocoAnnidata(const QString &html)
{
    constexpr int tabelleMassime = 10;
    constexpr int altriMassimi = 300;
    static const QRegularExpression tag(uR"re(<(/?)([a-z][a-z0-9]*)(?:"[^"]*"|'[^']*'|[^<>"'])*+>)re"_s,
                                        QRegularExpression::CaseInsensitiveOption);
    // Nobody need close these, so the next one ends them.
    static const QStringList diTabella = u"tr td th thead tbody tfoot"_s.split(u' ');
    static const QStringList finisconoDaSoli = u"br hr img input meta link col p li dt dd option"_s.split(u' ');
    QHash<QString, int> aperti;
    int altri = 0;
    const auto troppo = [&](const QString &nome, bool chiude) {
        if (finisconoDaSoli.contains(nome))
            return false;
        if (diTabella.contains(nome))
            return aperti.value(u"table"_s) > tabelleMassime;
        int &suoi = aperti[nome];
        if (chiude && suoi == 0)
            return false;
        int &livello = nome == u"table" ? suoi : altri;
        const int prima = livello;
        suoi += chiude ? -1 : 1;
        if (&livello == &altri)
            altri += chiude ? -1 : 1;
        return std::max(prima, livello) > (&livello == &altri ? altriMassimi : tabelleMassime);
    };
    QString risultato;
    qsizetype fatto = 0;
    for (const QRegularExpressionMatch &trovato : tag.globalMatch(html)) {
        if (!troppo(trovato.captured(2).toLower(), !trovato.captured(1).isEmpty()))
            continue;
        risultato += QStringView(html).sliced(fatto, trovato.capturedStart() - fatto);
        risultato += u' ';
        fatto = trovato.capturedEnd();
    }
    return risultato += QStringView(html).sliced(fatto);
}

void incorporaImmagini(Messaggio &messaggio, const QString &cartella)
{
    messaggio.html = conSorgenti(messaggio.html, [&](const QString &sorgente) -> QString {
        const QString file = fileDi(sorgente, cartella);
        if (file.isEmpty())
            return sorgente;
        const Allegato immagine = immagineDa(file);
        if (std::ranges::count(messaggio.immagini, immagine.cid, &Allegato::cid) == 0)
            messaggio.immagini << immagine;
        return u"cid:"_s + immagine.cid;
    });
}

QString estraiImmagini(const Messaggio &messaggio, const QString &cartella)
{
    QHash<QString, QString> salvate;
    for (const Allegato &immagine : messaggio.immagini)
        salvate.insert(u"cid:"_s + immagine.cid, urlDi(immagine.salvaIn(cartella)));
    return conSorgenti(messaggio.html, [&](const QString &sorgente) { return salvate.value(sorgente, sorgente); });
}

} // namespace Posta
