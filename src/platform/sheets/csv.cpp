#include "platform/sheets/sheet_formats.h"
#include "platform/values/ansi.h"

namespace {

// UTF-8 when it is valid UTF-8, UTF-16 when it says so, else the code page of older programs.
QString decodifica(const QByteArray &contenuto)
{
    if (const auto dichiarata = QStringConverter::encodingForData(contenuto))
        return QStringDecoder(*dichiarata)(contenuto);
    QStringDecoder utf8(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
    const QString testo = utf8(contenuto);
    return utf8.hasError() ? daAnsi(contenuto) : testo;
}

// What parts the headings: the sign that stands there most often outside quotes.
QChar separatore(QStringView testo)
{
    std::map<char16_t, int> volte{{u';', 0}, {u',', 0}, {u'\t', 0}, {u'|', 0}};
    bool citato = false;
    for (const QChar c : testo) {
        if (c == u'"')
            citato = !citato;
        else if (citato)
            continue;
        else if (c == u'\n')
            break;
        else if (const auto segno = volte.find(c.unicode()); segno != volte.end())
            ++segno->second;
    }
    // A tie is the semicolon's, which Italian programs write.
    if (volte[u';'] > 0 && volte[u';'] >= volte[u','])
        return u';';
    return std::ranges::max_element(volte, {}, &std::pair<const char16_t, int>::second)->first;
}

} // namespace

RigheFoglio leggiCsv(const QByteArray &contenuto)
{
    QString testo = decodifica(contenuto);
    if (testo.isEmpty())
        return {};
    QChar segno = separatore(testo);
    if (testo.startsWith(u"sep="_s, Qt::CaseInsensitive) && testo.size() > 4) { // a hint for spreadsheets
        segno = testo[4];
        testo = testo.mid(testo.indexOf(u'\n') + 1);
    }
    if (!testo.endsWith(u'\n'))
        testo += u'\n';

    RigheFoglio righe;
    QVariantList riga;
    QString campo;
    bool citato = false;
    for (qsizetype i = 0; i < testo.size(); ++i) {
        const QChar c = testo[i];
        if (citato) {
            if (c != u'"')
                campo += c;
            else if (i + 1 < testo.size() && testo[i + 1] == u'"')
                campo += testo[++i];
            else
                citato = false;
        } else if (c == u'"' && campo.isEmpty()) {
            citato = true;
        } else if (c == segno || c == u'\n') {
            riga << std::exchange(campo, {});
            if (c == u'\n')
                righe.push_back(std::exchange(riga, {}));
        } else if (c != u'\r') {
            campo += c;
        }
    }
    if (!campo.isEmpty() || !riga.isEmpty()) // a quote that nobody closed
        righe.push_back(riga << campo);
    return righe;
}
