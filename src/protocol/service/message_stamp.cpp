/*
 * Puts the protocol stamp into the HTML of a mail message, or renews the one already there.
 * segnaturaIn() finds the old text by the marker in the box; SegnaturaEml() acts on the result,
 * and riquadroGuasto() uses the same search only to look.
 */
#include "protocol/service/message_stamp.h"

#include "platform/mail/html_body.h"

namespace Protocollo {

namespace {

const QString contrassegno = u"Sg7Kq2Prot4Xn9Rw5Tb1"_s; // stored messages carry it: never to be changed
const QString apertura = u"<protocollo>"_s;
const QString chiusura = u"</protocollo>"_s;

// The text goes in as it is, so the caller must have escaped it.
QString riquadro(const QString &testo)
{
    return u"<br><table align=\"center\" border=\"1\" cellpadding=\"2\" cellspacing=\"2\" height=\"32\" width=\"90%\">"
           "<tbody><tr><td id=\""_s
           + contrassegno
           + u"\" align=\"center\" bgcolor=\"#eaeaea\" valign=\"top\">"
             "<b><font color=\"#3366ff\" face=\"Helvetica, Arial, sans-serif\">"_s
           + apertura + testo + chiusura + u"</font></b><br></td></tr></tbody></table><br><br>"_s;
}

// Where the text of an earlier stamp begins and ends; -1 when its box no longer says.
std::pair<qsizetype, qsizetype> segnaturaIn(const QString &html)
{
    // Each search starts where the one before it ended, so a tag ahead of the marker isn't taken
    // for the stamp.
    const qsizetype cella = html.indexOf(contrassegno);
    const qsizetype aperto = cella < 0 ? -1 : html.indexOf(apertura, cella);
    return {aperto, aperto < 0 ? -1 : html.indexOf(chiusura, aperto)};
}

} // namespace

std::optional<QByteArray> SegnaturaEml(const QByteArray &messaggio, const QString &testo)
{
    // Once escaped, the text can't contain a closing tag that would cut a later search short.
    return Posta::cambiaHtml(messaggio, [nuovo = testo.toHtmlEscaped()](QString html) {
        const auto [aperto, chiuso] = segnaturaIn(html);
        // The closing tag stays and the opening one is written again: in
        // <protocollo>42</protocollo> the first 14 characters are replaced.
        return chiuso < 0 ? riquadro(nuovo) + html : html.replace(aperto, chiuso - aperto, apertura + nuovo);
    });
}

bool riquadroGuasto(const QByteArray &messaggio)
{
    bool guasto = false;
    Posta::cambiaHtml(messaggio, [&](const QString &html) {
        guasto = html.contains(contrassegno) && segnaturaIn(html).second < 0;
        // An empty result asks for no new HTML; the call serves only to read it.
        return std::optional<QString>();
    });
    return guasto;
}

} // namespace Protocollo
