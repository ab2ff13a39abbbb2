/*
 * Reads RTF into a QTextDocument in one pass. Lettore::leggi walks the characters: braces save and
 * restore m_stato, control words change it, and plain text gathers in m_brano. versa puts that
 * text into the document with the current format, so it must run before the state changes.
 * chiudiParagrafo gives the finished paragraph its alignment and bullet, and the next block is
 * opened later, when something arrives for it. Text without the RTF opening is shown as it stands.
 */
#include "registers/discipline/notes/rtf.h"

#include "platform/values/ansi.h"

#include <QTextCursor>
#include <QTextList>

namespace {

// Where the text of a group goes.
enum class Meta { Testo, Caratteri, Colori, Marca, Niente };

// What a group inherits, and gives back when it closes.
struct Stato
{
    Meta meta = Meta::Testo;
    QTextCharFormat aspetto;
    int carattere = -1; // the document's own
    Qt::Alignment allineamento = Qt::AlignLeft;
    bool puntato = false;
    int sostituti = 1; // characters that stand for a Unicode one
};

class Lettore
{
public:
    Lettore(QStringView rtf, QTextDocument &documento) : m_rtf(rtf), m_cursore(&documento) { }
    Rtf::Lettura leggi();

private:
    void comando();
    void simbolo(QChar segno);
    void parola(const QString &nome, std::optional<int> numero);
    bool cambiaMeta(const QString &nome);
    void tabelle(const QString &nome, int numero);
    void aspetto(const QString &nome, int numero);
    void paragrafo(const QString &nome);
    void carattere(QChar letto);
    QTextCharFormat formato() const;
    void apriParagrafo();
    void versa();
    void chiudiParagrafo();

    const QStringView m_rtf;
    qsizetype m_posto = 0;
    QTextCursor m_cursore;
    Stato m_stato;
    std::vector<Stato> m_esterni;
    QHash<int, QString> m_caratteri;
    QList<QColor> m_colori{QColor()}; // the last one is still being read
    int m_solito = 0;
    int m_daSaltare = 0;
    QString m_brano; // read, and not yet in the document
    QString m_marca; // what stands before a list's entry
    bool m_chiuso = false; // the next text begins a paragraph
    bool m_parziale = false;
};

Rtf::Lettura Lettore::leggi()
{
    // The caller has made sure that the first character is a brace. The test comes last because no
    // group is open before it; afterwards the loop ends when the outermost group closes.
    do {
        const QChar letto = m_rtf[m_posto++];
        if (letto == u'\\') {
            comando();
        } else if (letto == u'{' || letto == u'}') {
            // The pending text still belongs to the state that is about to change. Substitutes to
            // skip do not reach past a brace either.
            versa();
            m_daSaltare = 0;
            if (letto == u'{') {
                m_esterni.push_back(m_stato);
                continue;
            }
            // The last paragraph may lack its \par and still needs its alignment. In "{\rtf1
            // a\par}" it is already closed, so no empty one is added.
            if (m_esterni.size() == 1 && !m_chiuso)
                chiudiParagrafo();
            m_stato = m_esterni.back();
            m_esterni.pop_back();
        } else if (letto >= u' ' || letto == u'\t') {
            // Bare line breaks in the source fall through and are dropped; paragraphs come from
            // \par.
            carattere(letto);
        }
    } while (m_posto < m_rtf.size() && !m_esterni.empty());
    versa();

    // Visible text after the last brace, or a group left open, means damage; trailing blanks and
    // control characters are tolerated.
    const bool resto = std::ranges::any_of(m_rtf.sliced(m_posto), [](QChar c) { return c > u' '; });
    return resto || !m_esterni.empty() ? Rtf::Lettura::Danneggiata
           : m_parziale                ? Rtf::Lettura::Parziale
                                       : Rtf::Lettura::Intera;
}

void Lettore::comando()
{
    const auto prendi = [this](char16_t da, char16_t a) {
        const qsizetype inizio = m_posto;
        while (m_posto < m_rtf.size() && m_rtf[m_posto].toLower() >= da && m_rtf[m_posto].toLower() <= a)
            ++m_posto;
        return m_rtf.sliced(inizio, m_posto - inizio);
    };
    const auto salta = [this](QChar segno) { return m_posto < m_rtf.size() && m_rtf[m_posto] == segno && ++m_posto; };
    const QString nome = prendi(u'a', u'z').toString();
    if (nome.isEmpty()) {
        if (m_posto < m_rtf.size())
            simbolo(m_rtf[m_posto++]);
        return;
    }
    const int segno = salta(u'-') ? -1 : 1;
    const QStringView cifre = prendi(u'0', u'9');
    // One space after a control word is its delimiter and not text: "\b uno" yields "uno".
    salta(u' ');
    // Keeps a missing number apart from 0, since \b turns bold on and \b0 turns it off.
    parola(nome, cifre.isEmpty() ? std::nullopt : std::optional(segno * cifre.toInt()));
}

void Lettore::simbolo(QChar segno)
{
    switch (segno.unicode()) {
    case u'\'': {
        const QStringView cifre = m_rtf.mid(m_posto, 2);
        m_posto += cifre.size();
        for (const QChar letto : daAnsi(QByteArray::fromHex(cifre.toLatin1())))
            carattere(letto);
        break;
    }
    case u'*':
        // \* opens a group that readers may ignore; the rest of it is dropped.
        versa();
        m_stato.meta = Meta::Niente;
        break;
    case u'~': return carattere(QChar::Nbsp);
    case u'_': return carattere(u'-');
    case u'\r':
    case u'\n': return parola(u"par"_s, {});
    case u'\\':
    case u'{':
    case u'}': return carattere(segno);
    }
}

void Lettore::parola(const QString &nome, std::optional<int> numero)
{
    static const QHash<QString, char16_t> segni{
        {u"tab"_s, u'\t'},   {u"cell"_s, u'\t'},     {u"line"_s, u'\u2028'}, {u"bullet"_s, u'•'}, {u"lquote"_s, u'‘'},
        {u"rquote"_s, u'’'}, {u"ldblquote"_s, u'“'}, {u"rdblquote"_s, u'”'}, {u"endash"_s, u'–'}, {u"emdash"_s, u'—'}};
    if (nome == u"u") {
        // Cleared first, or carattere would swallow this character as a substitute of the one
        // before.
        m_daSaltare = 0;
        // RTF writes the code as a signed 16-bit number, and the cast wraps it back: -10179
        // becomes 55357.
        carattere(char16_t(numero.value_or(u'?')));
        m_daSaltare = m_stato.sostituti;
        return;
    }
    if (const char16_t segno = segni.value(nome))
        return carattere(segno);

    versa();
    // Noted inside ignored groups too. The text of table cells is kept, with tabs between them.
    m_parziale |= nome == u"pict" || nome == u"object" || nome == u"trowd" || nome == u"footnote";
    // These three words count even in an ignored group. Binary data may hold braces and must be
    // jumped over, and pnlvlblt usually stands in a \* group. The jump is held within the text.
    if (nome == u"bin")
        m_posto += std::clamp<qsizetype>(numero.value_or(0), 0, m_rtf.size() - m_posto);
    else if (nome == u"uc")
        m_stato.sostituti = numero.value_or(1);
    else if (nome == u"pnlvlblt" && m_esterni.size() > 1)
        m_esterni.back().puntato = true; // of the paragraph around its group
    else if (m_stato.meta != Meta::Niente && !cambiaMeta(nome)) {
        // The defaults differ: a colour part without a number is 0, a style without a number is
        // on.
        tabelle(nome, numero.value_or(0));
        aspetto(nome, numero.value_or(1));
        paragrafo(nome);
    }
}

bool Lettore::cambiaMeta(const QString &nome)
{
    static const QHash<QString, Meta> mete{{u"fonttbl"_s, Meta::Caratteri}, {u"colortbl"_s, Meta::Colori},
                                           {u"listtext"_s, Meta::Marca},    {u"pntext"_s, Meta::Marca},
                                           {u"stylesheet"_s, Meta::Niente}, {u"info"_s, Meta::Niente},
                                           {u"pict"_s, Meta::Niente},       {u"object"_s, Meta::Niente},
                                           {u"footnote"_s, Meta::Niente},   {u"fldinst"_s, Meta::Niente}};
    // headery and footery are distances, not groups. Taken as groups, they would silence the text
    // that follows.
    const bool aMargine = (nome.startsWith(u"header") || nome.startsWith(u"footer")) && !nome.endsWith(u'y');
    if (!aMargine && !mete.contains(nome))
        return false;
    m_stato.meta = mete.value(nome, Meta::Niente);
    return true;
}

void Lettore::tabelle(const QString &nome, int numero)
{
    if (nome == u"deff")
        m_solito = numero;
    if (m_stato.meta != Meta::Colori)
        return;
    QColor &colore = m_colori.last();
    const auto parte = [&](QStringView quale, int finora) {
        return nome == quale ? std::clamp(numero, 0, 255) : finora;
    };
    // Parts arrive one at a time: \red255 gives 255,0,0 and \green128 then 255,128,0. An entry
    // without parts stays invalid.
    colore = QColor(parte(u"red", colore.red()), parte(u"green", colore.green()), parte(u"blue", colore.blue()));
}

void Lettore::aspetto(const QString &nome, int numero)
{
    QTextCharFormat &aspetto = m_stato.aspetto;
    if (nome == u"plain") {
        aspetto = {};
        m_stato.carattere = -1;
    } else if (nome == u"f") {
        m_stato.carattere = numero;
    } else if (nome == u"fs") {
        // RTF counts half points: \fs24 is 12 points. The limits keep the size between 1 and 500.
        aspetto.setFontPointSize(std::clamp(numero, 2, 1000) / 2.0);
    } else if (nome == u"b") {
        aspetto.setFontWeight(numero ? QFont::Bold : QFont::Normal);
    } else if (nome == u"i") {
        aspetto.setFontItalic(numero);
    } else if (nome == u"ul" || nome == u"uldb" || nome == u"ulw" || nome == u"ulnone") {
        aspetto.setFontUnderline(numero && nome != u"ulnone");
    } else if (nome == u"strike") {
        aspetto.setFontStrikeOut(numero);
    } else if (nome == u"cf") {
        // An invalid colour, from an empty entry or an index outside the table, means the default
        // text colour.
        const QColor colore = m_colori.value(numero);
        colore.isValid() ? aspetto.setForeground(colore) : aspetto.clearForeground();
    }
}

void Lettore::paragrafo(const QString &nome)
{
    static const QHash<QString, Qt::Alignment> versi{{u"pard"_s, Qt::AlignLeft},
                                                     {u"ql"_s, Qt::AlignLeft},
                                                     {u"qc"_s, Qt::AlignHCenter},
                                                     {u"qr"_s, Qt::AlignRight},
                                                     {u"qj"_s, Qt::AlignJustify}};
    m_stato.allineamento = versi.value(nome, m_stato.allineamento);
    // \pard ends the bullets and \ls starts them; other words leave them alone.
    if (nome == u"pard" || nome == u"ls")
        m_stato.puntato = nome == u"ls";
    if ((nome == u"par" || nome == u"row") && m_stato.meta == Meta::Testo)
        chiudiParagrafo();
}

void Lettore::carattere(QChar letto)
{
    if (m_daSaltare > 0) {
        --m_daSaltare;
        return;
    }
    switch (m_stato.meta) {
    case Meta::Testo: m_brano += letto; break;
    case Meta::Marca: m_marca += letto; break;
    // Inside the font table \f sets the number being defined, so the name gathers under it, with
    // its semicolon: "Arial;" is cut in formato.
    case Meta::Caratteri: m_caratteri[m_stato.carattere] += letto; break;
    case Meta::Colori:
        if (letto == u';')
            m_colori << QColor();
        break;
    case Meta::Niente: break;
    }
}

QTextCharFormat Lettore::formato() const
{
    QTextCharFormat completo = m_stato.aspetto;
    const QString famiglia =
        m_caratteri.value(m_stato.carattere < 0 ? m_solito : m_stato.carattere).section(u';', 0, 0);
    if (!famiglia.isEmpty())
        completo.setFontFamilies({famiglia.trimmed()});
    // RTF's own default size, so the document's default font does not decide it.
    if (!completo.hasProperty(QTextFormat::FontPointSize))
        completo.setFontPointSize(12);
    return completo;
}

// The numbers of a numbered list become text of its entries.
void Lettore::apriParagrafo()
{
    // Opened this late, a final \par leaves no empty paragraph behind. The blank block format
    // stops the alignment and list of the previous paragraph from carrying over.
    if (std::exchange(m_chiuso, false))
        m_cursore.insertBlock({}, formato());
    // Just at the start of the block, so that later pieces of the same entry do not repeat the
    // marker.
    if (m_cursore.atBlockStart() && std::ranges::any_of(m_marca, [](QChar c) { return c.isLetterOrNumber(); }))
        m_cursore.insertText(m_marca, formato());
}

void Lettore::versa()
{
    // Returning here keeps a mere control word from opening the next paragraph.
    if (m_brano.isEmpty())
        return;
    apriParagrafo();
    m_cursore.insertText(std::exchange(m_brano, {}), formato());
}

void Lettore::chiudiParagrafo()
{
    apriParagrafo();
    // An empty paragraph has no text to carry the format, so the block itself keeps it.
    if (m_cursore.atBlockStart())
        m_cursore.setBlockCharFormat(formato());
    QTextBlockFormat blocco;
    blocco.setAlignment(m_stato.allineamento);
    m_cursore.mergeBlockFormat(blocco);

    const QString marca = std::exchange(m_marca, {});
    // A marker of one sign, such as "•" with a tab, is a bullet; "1." was already inserted as
    // text. Without a marker the state decides.
    const bool pallino = marca.trimmed().size() == 1 && !marca.trimmed().front().isLetterOrNumber();
    if (marca.isEmpty() ? m_stato.puntato : pallino) {
        // Joining the list of the paragraph before keeps consecutive entries in one list.
        if (QTextList *elenco = m_cursore.block().previous().textList())
            elenco->add(m_cursore.block());
        else
            m_cursore.createList(QTextListFormat::ListDisc);
    }
    m_chiuso = true;
}

} // namespace

Rtf::Lettura Rtf::leggi(const QString &rtf, QTextDocument &documento)
{
    const QStringView testo = QStringView(rtf).trimmed();
    if (testo.startsWith(u"{\\rtf"))
        return Lettore(testo, documento).leggi();
    documento.setPlainText(rtf);
    // Control characters or a stray \par suggest RTF that has lost its beginning, so the text is
    // shown but reported as damaged.
    const bool binario = std::ranges::any_of(rtf, [](QChar c) { return c < u' ' && !c.isSpace(); });
    return binario || rtf.contains(u"\\par") ? Lettura::Danneggiata : Lettura::Intera;
}
