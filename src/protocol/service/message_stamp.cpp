#include "protocol/service/message_stamp.h"

#include "platform/mail/html_body.h"

namespace Protocollo {

namespace {

const QString contrassegno = u"Sg7Kq2Prot4Xn9Rw5Tb1"_s; // stored messages carry it: never to be changed
const QString apertura = u"<protocollo>"_s;
const QString chiusura = u"</protocollo>"_s;

QString riquadro(const QString &testo)
{
    return u"<br><table align=\"center\" border=\"1\" cellpadding=\"2\" cellspacing=\"2\" height=\"32\" width=\"90%\">"
           "<tbody><tr><td id=\""_s
           + contrassegno
           + u"\" align=\"center\" bgcolor=\"#eaeaea\" valign=\"top\">"
             "<b><font color=\"#3366ff\" face=\"Helvetica, Arial, sans-serif\">"_s
           + apertura + testo + chiusura + u"</font></b><br></td></tr></tbody></table><br><br>"_s;
}

std::optional<QString> segnato(Dialogo &dialogo, QString html, const QString &testo)
{
    const qsizetype cella = html.indexOf(contrassegno);
    if (cella < 0)
        return riquadro(testo) + html;
    const qsizetype aperto = html.indexOf(apertura, cella);
    const qsizetype chiuso = aperto < 0 ? -1 : html.indexOf(chiusura, aperto);
    if (chiuso >= 0)
        return html.replace(aperto, chiuso - aperto, apertura + testo);
    if (!dialogo.conferma(u"Non riesco a trovare il tag relativo al protocollo. Vuoi inserire una nuova segnatura?"_s))
        return std::nullopt;
    return riquadro(testo) + html;
}

} // namespace

std::optional<QByteArray> SegnaturaEml(Dialogo &dialogo, const QByteArray &messaggio, const QString &testo)
{
    return Posta::cambiaHtml(messaggio,
                             [&](const QString &html) { return segnato(dialogo, html, testo.toHtmlEscaped()); });
}

} // namespace Protocollo
