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

// A tag as Qt reads it: it takes for one what no browser does, and ends it elsewhere.
struct Tag
{
    QString nome; // a comment has none
    bool chiude = false;
    bool vuoto = false; // ends in itself
    qsizetype fine = 0;
};

Tag tagDi(QStringView html, qsizetype posto)
{
    const auto qui = [&](QStringView testo) { return html.sliced(posto).startsWith(testo); };
    const auto oltre = [&](QStringView testo) {
        const qsizetype dove = html.indexOf(testo, posto);
        return std::exchange(posto, dove < 0 ? html.size() : dove + testo.size());
    };
    const auto spazio = [&] { return posto < html.size() && html[posto].isSpace(); };
    const auto saltaSpazi = [&] {
        while (spazio())
            ++posto;
    };
    const auto parola = [&] {
        const qsizetype inizio = posto;
        if (qui(u"\"") || qui(u"'")) {
            const QStringView apice = html.sliced(posto++, 1);
            oltre(apice);
            return html.sliced(inizio, posto - inizio).toString().remove(apice[0]);
        }
        while (posto < html.size() && !spazio() && !qui(u"<") && !qui(u">") && !qui(u"=") && !qui(u"/>"))
            ++posto;
        return html.sliced(inizio, posto - inizio).toString();
    };

    saltaSpazi();
    if (qui(u"!")) {
        const bool commento = qui(u"!--");
        posto += commento ? 3 : 1;
        oltre(commento ? u"-->" : u">");
        return {.fine = posto};
    }
    Tag tag{.chiude = qui(u"/")};
    posto += tag.chiude;
    tag.nome = parola().toLower().trimmed();
    for (bool attributi = !tag.chiude && spazio(); attributi && posto < html.size();) {
        saltaSpazi();
        if (qui(u">") || qui(u"/") || parola().isEmpty())
            break;
        saltaSpazi();
        if (qui(u"=")) {
            ++posto;
            saltaSpazi();
            parola();
        }
    }
    const qsizetype resto = oltre(u">");
    tag.vuoto = html.sliced(resto, posto - resto).contains(u'/');
    tag.fine = posto;
    return tag;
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

QString pocoAnnidata(const QString &html, int tabelleMassime)
{
    constexpr int tabelleLeggere = 3;
    constexpr qint64 pesoMassimo = 1 << 17; // about a second
    constexpr int altriMassimi = 300;
    static const QStringList senzaFigli = u"br hr img meta"_s.split(u' ');
    // Qt knows none of these, and would put all that follows into them.
    static const QStringList inutili = u"area base col embed input param source track wbr"_s.split(u' ');
    static const QString tabella = u"table"_s;
    static const QStringList gruppi = u"thead tbody tfoot"_s.split(u' ');
    // Such a one ends whatever is still open in there.
    static const QHash<QString, QStringList> postoDi{
        {u"td"_s, {u"tr"_s}},   {u"th"_s, {u"tr"_s}},   {u"tr"_s, gruppi + QStringList{tabella}},
        {gruppi[0], {tabella}}, {gruppi[1], {tabella}}, {gruppi[2], {tabella}},
        {u"dt"_s, {u"dl"_s}},   {u"dd"_s, {u"dl"_s}}};
    QStringList aperti;
    QHash<QString, int> tolti;
    qint64 peso = 0;
    const auto troppo = [&](const Tag &tag) {
        const QString &nome = tag.nome;
        const auto posto = postoDi.constFind(nome);
        const bool diTabella = posto != postoDi.cend() && !posto->contains(u"dl"_s);
        if (diTabella && tolti.value(tabella) > 0)
            return true;
        if (tag.chiude) {
            if (tolti.value(nome) > 0) {
                --tolti[nome];
                return true;
            }
            if (const qsizetype suo = aperti.lastIndexOf(nome); suo >= 0)
                aperti.resize(suo);
            return false;
        }
        if (diTabella || nome == tabella)
            peso += qint64(1) << aperti.count(tabella);
        const bool finisceIlSuo = (nome == u"p" || nome == u"li") && !aperti.isEmpty() && aperti.last() == nome;
        if (tag.vuoto || finisceIlSuo || senzaFigli.contains(nome))
            return false;
        if (posto != postoDi.cend()) {
            const auto dentro = std::find_if(aperti.crbegin(), aperti.crend(),
                                             [&](const QString &aperto) { return posto->contains(aperto); });
            if (dentro == aperti.crend())
                return false;
            aperti.resize(aperti.crend() - dentro);
        }
        if (nome == tabella ? aperti.count(tabella) >= tabelleMassime : aperti.size() >= altriMassimi) {
            ++tolti[nome];
            return true;
        }
        aperti << nome;
        return false;
    };
    QString risultato;
    qsizetype fatto = 0;
    for (qsizetype posto = html.indexOf(u'<'); posto >= 0;) {
        const Tag tag = tagDi(html, posto + 1);
        const bool inutile = inutili.contains(tag.nome) || tag.nome.contains(u'&');
        if (inutile || (!tag.nome.isEmpty() && troppo(tag))) {
            risultato += QStringView(html).sliced(fatto, posto - fatto);
            if (!inutile)
                risultato += u' ';
            fatto = tag.fine;
        }
        posto = html.indexOf(u'<', tag.fine);
    }
    if (peso > pesoMassimo && tabelleMassime > tabelleLeggere)
        return pocoAnnidata(html, tabelleLeggere);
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

QString conImmagini(const QString &html, const std::function<QString(const QString &file)> &altra)
{
    return conSorgenti(html, [&](const QString &sorgente) {
        const QString file = fileDi(sorgente, {});
        return file.isEmpty() ? sorgente : urlDi(altra(file));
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
