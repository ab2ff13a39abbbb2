/*
 * Shows HTML in a Qt text field while keeping the source as given, and decides which pictures may
 * be loaded. Setting a text makes Qt ask loadResource() for its pictures, so whatever that method
 * looks at must be ready beforehand.
 */
#include "mail/sending/message/html_field.h"

#include "platform/mail/html.h"

namespace Spedizione {

CampoHtml::CampoHtml()
{
    setTabChangesFocus(true);
}

void CampoHtml::imposta(const QString &html)
{
    m_sorgente = html;
    document()->clear(); // forgets the pictures too
    setHtml(Posta::pocoAnnidata(html));
    // Without this html() could take the loading for an edit and return Qt's version instead of
    // the source.
    document()->setModified(false);
}

void CampoHtml::mostra(const Posta::Messaggio &messaggio)
{
    // Read-only mode and the pictures come before imposta(), since loadResource() depends on both.
    setReadOnly(true);
    m_immagini = messaggio.immagini;
    imposta(messaggio.html.isEmpty() ? Qt::convertFromPlainText(messaggio.testo, Qt::WhiteSpaceNormal)
                                     : messaggio.html);
}

QVariant CampoHtml::loadResource(int tipo, const QUrl &nome)
{
    // Given nothing, the document would go and look by itself.
    if (tipo != QTextDocument::ImageResource)
        return u" "_s;
    QImage immagine;
    // For "cid:logo" the path is "logo", which is compared with the attachment's cid.
    const auto propria = std::ranges::find(m_immagini, nome.path(), &Posta::Allegato::cid);
    if (nome.scheme() == u"cid" && propria != m_immagini.end())
        immagine.loadFromData(propria->dati);
    else if (!isReadOnly() && nome.host().isEmpty() && (nome.isLocalFile() || nome.isRelative()))
        immagine.load(nome.path());
    return immagine.isNull() ? style()->standardIcon(QStyle::SP_FileIcon).pixmap(16).toImage() : immagine;
}

} // namespace Spedizione
