/*
 * Recovers the HTML that Outlook has wrapped in compressed RTF. In htmlDaRtf, espandi undoes the
 * compression, and Estrattore then goes through the RTF piece by piece and keeps what belongs to
 * the HTML. A stack of groups holds the state, so that a closing brace brings back what applied
 * before the opening one. RTF that wasn't made from HTML gives an empty text.
 */
#include "platform/mail/msg_rtf.h"

#include "platform/values/ansi.h"

#include <QtEndian>

namespace Posta {
namespace {

// What the window of the last 4096 bytes holds before the text begins.
constexpr QByteArrayView dizionario =
    "{\\rtf1\\ansi\\mac\\deff0\\deftab720{\\fonttbl;}{\\f0\\fnil \\froman \\fswiss \\fmodern \\fscript \\fdecor "
    "MS Sans SerifSymbolArialTimes New RomanCourier{\\colortbl\\red0\\green0\\blue0\r\n"
    "\\par \\pard\\plain\\f0\\fs20\\b\\i\\u\\tab\\tx";

// Each bit of a leading byte says whether a byte follows, or a place in the window with a length.
QByteArray espandi(const QByteArray &compresso)
{
    constexpr int testata = 16;
    constexpr int finestra = 4096;
    // Without this mark the data after the 16 bytes are plain RTF. Empty input ends here too and
    // gives an empty result.
    if (compresso.mid(8, 4) != "LZFu")
        return compresso.mid(testata);
    // The window's first content stands before the text, so that places can refer to it. It is cut
    // off again at each return below.
    QByteArray testo = dizionario.toByteArray();
    for (qsizetype i = testata; i < compresso.size();) {
        const uchar guida = uchar(compresso[i++]);
        // The lowest bit belongs to the first item. The data may end before all eight are used.
        for (int bit = 0; bit < 8 && i < compresso.size(); ++bit) {
            if (!(guida >> bit & 1)) {
                testo += compresso[i++];
                continue;
            }
            const int rimando = i + 1 < compresso.size() ? qFromBigEndian<quint16>(compresso.constData() + i) : 0;
            // The upper 12 bits are a place in the ring of 4096 bytes, the lower 4 a length less
            // 2. With 300 bytes so far, 0x1234 means place 291, so 9 bytes back, and a length of
            // 6.
            const qsizetype indietro = (testo.size() + finestra - (rimando >> 4)) % finestra;
            if (indietro == 0 || indietro > testo.size()) // the first marks the end
                return testo.mid(dizionario.size());
            // Byte by byte, since the source may overlap what is being written: a distance of 1
            // and a length of 5 repeat the last byte five times.
            for (int n = (rimando & 15) + 2; n > 0; --n)
                testo += testo.at(testo.size() - indietro);
            i += 2;
        }
    }
    return testo.mid(dizionario.size());
}

// The tags stand in groups of their own, and what was added for RTF's sake between two switches.
class Estrattore
{
public:
    QString leggi(const QString &rtf)
    {
        // A control word takes one following space with it. Line breaks in the RTF match nothing
        // and vanish; those of the HTML come as \par or \line.
        static const QRegularExpression parola(
            uR"((\\\*)?\\([a-z]+)(-?\d+)? ?|\\'([0-9a-fA-F]{2})|\\([\\{}])|[^\r\n])"_s);
        for (const QRegularExpressionMatch &letta : parola.globalMatch(rtf)) {
            // A word without a number counts as 1, so \htmlrtf switches on and \htmlrtf0 off.
            if (letta.hasCaptured(2))
                comando(letta.capturedView(2), letta.hasCaptured(3) ? letta.capturedView(3).toInt() : 1,
                        letta.hasCaptured(1));
            else if (letta.hasCaptured(4))
                scrivi(daAnsi(QByteArray::fromHex(letta.capturedView(4).toLatin1())));
            else if (letta.capturedView() == u"{")
                m_gruppi.push_back(Gruppo(m_gruppi.back()));
            else if (letta.capturedView() != u"}")
                scrivi(letta.capturedView().last(1));
            else if (m_gruppi.size() > 1)
                m_gruppi.pop_back();
        }
        return m_html;
    }

private:
    struct Gruppo
    {
        // A new group starts as a copy of these values, and its changes end with it.
        bool estraneo = false;
        bool soloRtf = false;
        int ripieghi = 1; // characters after a Unicode one, for readers that don't know it
    };

    void comando(QStringView nome, int valore, bool facoltativo)
    {
        static const QMap<QStringView, QStringView> caratteri{
            {u"par", u"\n"},      {u"line", u"\n"},     {u"tab", u"\t"},   {u"lquote", u"‘"}, {u"rquote", u"’"},
            {u"ldblquote", u"“"}, {u"rdblquote", u"”"}, {u"endash", u"–"}, {u"emdash", u"—"}, {u"bullet", u"•"}};
        Gruppo &gruppo = m_gruppi.back();
        // This must be tested before facoltativo: the tags come as \*\htmltag and would otherwise
        // be skipped like any optional group.
        if (nome == u"htmltag" || nome == u"htmlrtf") {
            gruppo.soloRtf = nome == u"htmlrtf" && valore != 0;
        } else if (facoltativo || nome == u"fonttbl" || nome == u"colortbl") {
            gruppo.estraneo = true;
        } else if (nome == u"uc") {
            gruppo.ripieghi = valore;
        } else if (nome == u"u") {
            m_daSaltare = 0;
            scrivi(QString(QChar(char16_t(valore))));
            m_daSaltare = gruppo.ripieghi;
        } else if (caratteri.contains(nome)) {
            scrivi(caratteri[nome]);
        }
    }

    void scrivi(QStringView carattere)
    {
        // A replacement character is counted off even where nothing would be written.
        if (m_daSaltare > 0)
            --m_daSaltare;
        else if (!m_gruppi.back().estraneo && !m_gruppi.back().soloRtf)
            m_html += carattere;
    }

    // The outermost state is never popped, so back() is valid even with surplus closing braces.
    std::vector<Gruppo> m_gruppi = std::vector<Gruppo>(1);
    int m_daSaltare = 0;
    QString m_html;
};

} // namespace

QString htmlDaRtf(const QByteArray &compresso)
{
    const QByteArray rtf = espandi(compresso);
    // The mark is sought only in the first 200 bytes.
    return rtf.left(200).contains("\\fromhtml") ? Estrattore().leggi(daAnsi(rtf)).remove(QChar(0)) : QString();
}

} // namespace Posta
