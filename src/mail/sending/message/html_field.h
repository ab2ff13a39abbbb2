#pragma once

#include "platform/mail/message.h"

#include <QTextEdit>

namespace Spedizione {

// An HTML document to read or to edit. It fetches nothing from the network.
class CampoHtml : public QTextEdit
{
public:
    CampoHtml();

    void imposta(const QString &html);
    // Only to be read, and with no pictures but its own.
    void mostra(const Posta::Messaggio &messaggio);
    // The source as it was given, until the user changes something: the editor would write it anew, and poorer.
    QString html() const { return document()->isModified() ? toHtml() : m_sorgente; }
    bool vuoto() const { return toPlainText().trimmed().isEmpty(); } // a picture counts as a character

    QVariant loadResource(int tipo, const QUrl &nome) override;

private:
    QString m_sorgente;
    QList<Posta::Allegato> m_immagini;
};

} // namespace Spedizione
