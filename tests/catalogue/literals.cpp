/*
 * Collects the string literals in the .cpp and .h files under a folder, each with its place and
 * the code around it. leggi() finds each run of adjacent literals with one large pattern, and
 * testoDi() then joins the run into a single text.
 */
#include "catalogue/literals.h"

#include <QDirIterator>

namespace {

// Group 1 is the delimiter of a raw literal, 2 its text, 3 the text of an ordinary one. \g{-2}
// counts back from its own place, so it still finds the delimiter when the pattern is put into a
// longer one.
const QString letterale = uR"re((?:u8|u)?(?:R"(\w*)\((?s:(.*?))\)\g{-2}"|"((?:[^"\\\n]|\\.)*+)")(?:_s)?)re"_s;

QString testoDi(const QString &letterali)
{
    static const QRegularExpression uno(u"//.*|"_s + letterale);
    static const QRegularExpression fuga(uR"(\\(["'\\]))"_s);
    static const QRegularExpression aCapo(uR"(\\[nrt])"_s);
    QString testo;
    // A comment between two literals matches with both groups empty and adds nothing.
    for (const QRegularExpressionMatch &trovato : uno.globalMatch(letterali))
        testo += trovato.captured(2) + trovato.captured(3).replace(aCapo, u" "_s).replace(fuga, u"\\1"_s);
    return testo;
}

void leggi(const QString &sorgente, const QString &nome, std::vector<Letterale> &trovati)
{
    // Comments and characters are matched too, so that a quote in them begins nothing.
    static const QRegularExpression parola(
        uR"(//.*|/\*(?s:.*?)\*/|'(?:[^'\\\n]|\\.)'|(?<testo>%1(?:(?:\s|//.*)*+%1)*+))"_s.arg(letterale));
    static const QRegularExpression variabile(uR"((\w+)\s*(=|\{|= \{)\s*$)"_s);
    for (const QRegularExpressionMatch &trovato : parola.globalMatch(sorgente)) {
        if (trovato.capturedStart(u"testo") < 0)
            continue;
        const QStringView fin = QStringView(sorgente).left(trovato.capturedStart());
        const QString prima = fin.mid(fin.lastIndexOf(u';') + 1).toString();
        const QString dove = variabile.match(prima).captured(1);
        // A literal put into s counts as prolonged if s += or s + stands anywhere in the source,
        // even before it.
        trovati.push_back(
            {testoDi(trovato.captured()), u"%1:%2"_s.arg(nome).arg(fin.count(u'\n') + 1), prima.trimmed(),
             sorgente.mid(trovato.capturedEnd(), 200).trimmed().section(u'\n', 0, 0),
             !dove.isEmpty() && sorgente.contains(QRegularExpression(uR"(\b%1(\.testo)?\s+\+)"_s.arg(dove)))});
    }
}

} // namespace

std::vector<Letterale> letteraliDi(const QString &cartella)
{
    std::vector<Letterale> trovati;
    for (QDirIterator sorgenti(cartella, {u"*.cpp"_s, u"*.h"_s}, QDir::Files, QDirIterator::Subdirectories);
         sorgenti.hasNext();) {
        QFile file(sorgenti.next());
        if (!file.open(QIODevice::ReadOnly))
            throw std::runtime_error(file.fileName().toStdString());
        leggi(QString::fromUtf8(file.readAll()), QDir(cartella).relativeFilePath(file.fileName()), trovati);
    }
    return trovati;
}
