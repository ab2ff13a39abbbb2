#pragma once

#include "platform/mail/message.h"
#include "protocol/service/attachments.h"

namespace Protocollo {

// Looking at the attachments of an entry and taking them out; the electronic register logs each time. At a step that
// fails the user chooses to stop, to try again or to go on.
class UsoAllegati
{
public:
    UsoAllegati(const Sessione &sessione, const cDocumento &documento)
        : m_sessione(sessione), m_documento(documento) { }

    // The program gets a copy, so that it can't change what is sealed.
    void visualizza(const QString &nome, const std::function<void(const QString &)> &apri,
                    bool conTraccia = true) const;
    void esporta(const QStringList &nomi, const QString &cartella) const;
    void esportaTutto(const QString &cartella) const; // into a folder of the entry's own
    // Objects when it is not the one in the archive. Empty when it can't be computed.
    QString controllaImpronta(const QString &nome) const;

    void passo(const std::function<void()> &azione) const;

private:
    void registra(const QString &azione, const QString &nome) const;

    const Sessione &m_sessione;
    const cDocumento &m_documento;
};

// The message's text and files in place of all attachments.
void importaMessaggio(cDocumento &documento, const Posta::Messaggio &messaggio, const QDateTime &ricevuto);

} // namespace Protocollo
