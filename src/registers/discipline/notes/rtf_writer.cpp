/*
 * Turns a text document into RTF. The blocks are written one after another as paragraphs, and
 * meanwhile the writer collects the fonts and colours it meets, to which the text refers by their
 * place in a table. The tables can therefore be written only after the last paragraph, though they
 * stand before the text in the result.
 */
#include "registers/discipline/notes/rtf.h"

#include <QTextBlock>
#include <QTextList>

namespace {

const QString elencoPuntato =
    uR"({\*\listtable{\list\listtemplateid1{\listlevel\levelnfc23\leveljc0\levelstartat1\levelfollow0)"
    R"({\leveltext\'01\'95;}{\levelnumbers;}\fi-360\li720}\listid1}})"
    R"({\*\listoverridetable{\listoverride\listid1\listoverridecount0\ls1}})"_s;

QString protetto(const QString &testo)
{
    QString rtf;
    for (const QChar carattere : testo) {
        if (carattere == u'\\' || carattere == u'{' || carattere == u'}')
            rtf += u'\\' + carattere;
        else if (carattere == u'\t')
            rtf += u"\\tab "_s;
        else if (carattere == QChar::LineSeparator)
            rtf += u"\\line "_s;
        else if (carattere.unicode() > 126)
            rtf += u"\\u%1\\'3f"_s.arg(qint16(carattere.unicode()));
        else if (carattere >= u' ')
            rtf += carattere;
    }
    return rtf;
}

// New values go to the end, so the places already written into the text stay valid.
template<class T> qsizetype posto(QList<T> &tabella, const T &voce)
{
    if (!tabella.contains(voce))
        tabella << voce;
    return tabella.indexOf(voce);
}

class Scrittore
{
public:
    explicit Scrittore(const QFont &solito) : m_solito(solito), m_caratteri{solito.family()} { }

    QString paragrafo(const QTextBlock &blocco);
    QString tabelle() const;

private:
    QString aspetto(const QTextCharFormat &formato);

    const QFont m_solito;
    QStringList m_caratteri;
    QList<QColor> m_colori;
};

QString Scrittore::aspetto(const QTextCharFormat &formato)
{
    // What the format leaves unset comes from the default font. \fs counts half points: 10.5
    // points give 21.
    const QFont carattere = formato.font().resolve(m_solito);
    QString rtf = u"\\f%1\\fs%2"_s.arg(posto(m_caratteri, carattere.family())).arg(qRound(carattere.pointSizeF() * 2));
    // One more than the place in the list, because the colour table opens with an empty entry 0,
    // the reader's own default colour.
    if (formato.foreground().style() != Qt::NoBrush)
        rtf += u"\\cf%1"_s.arg(posto(m_colori, formato.foreground().color().toRgb()) + 1);
    for (const auto &[presente, comando] : {std::pair{carattere.bold(), u"\\b"_s},
                                            {carattere.italic(), u"\\i"_s},
                                            {formato.fontUnderline(), u"\\ul"_s},
                                            {carattere.strikeOut(), u"\\strike"_s}}) {
        if (presente)
            rtf += comando;
    }
    return rtf;
}

QString Scrittore::paragrafo(const QTextBlock &blocco)
{
    const Qt::Alignment verso = blocco.blockFormat().alignment();
    QString rtf = u"\\pard\\plain"_s + aspetto(blocco.charFormat());
    rtf += verso & Qt::AlignHCenter   ? u"\\qc"_s
           : verso & Qt::AlignRight   ? u"\\qr"_s
           : verso & Qt::AlignJustify ? u"\\qj"_s
                                      : u"\\ql"_s;
    // \ls1 refers to the list override in elencoPuntato; \listtext holds the bullet for readers
    // that know no lists.
    if (blocco.textList())
        rtf += uR"(\ls1\ilvl0\fi-360\li720{\listtext\'95\tab})"_s;
    // Both values go into a single arg() call, so a "%1" in the user's text is not taken for a
    // marker.
    for (auto brano = blocco.begin(); !brano.atEnd(); ++brano)
        rtf += u"{\\plain%1 %2}"_s.arg(aspetto(brano.fragment().charFormat()), protetto(brano.fragment().text()));
    return rtf + u"\\par\r\n"_s;
}

QString Scrittore::tabelle() const
{
    QString rtf = u"{\\fonttbl"_s;
    for (qsizetype i = 0; i < m_caratteri.size(); ++i)
        rtf += u"{\\f%1\\fnil\\fcharset0 %2;}"_s.arg(QString::number(i), protetto(m_caratteri[i]));
    rtf += u"}{\\colortbl;"_s;
    for (const QColor &colore : m_colori)
        rtf += u"\\red%1\\green%2\\blue%3;"_s.arg(colore.red()).arg(colore.green()).arg(colore.blue());
    return rtf + u'}' + elencoPuntato + u"\r\n"_s;
}

} // namespace

QString Rtf::scrivi(const QTextDocument &documento)
{
    Scrittore scrittore(documento.defaultFont());
    QString testo;
    for (QTextBlock blocco = documento.begin(); blocco.isValid(); blocco = blocco.next())
        testo += scrittore.paragrafo(blocco);
    return uR"({\rtf1\ansi\ansicpg1252\deff0\uc1)"_s + scrittore.tabelle() + testo + u'}';
}
