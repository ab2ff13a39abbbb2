#pragma once

#include "mail/sender/email.h"
#include "mail/sender/sent_mail.h"
#include "mail/sending/run/batches.h"
#include "mail/sending/run/sending_run.h"

namespace Spedizione {

// The e-mail or the certified rows of a list on their way through one account.
class InvioDelCanale
{
public:
    InvioDelCanale(const Coda &coda, const RichiestaInvio &richiesta, int idAccount, QChar canale);

    // Throws when the run stops half way. Whoever's address is refused stays in the list, and the others get it.
    void esegui();
    int raggiunti() const { return m_raggiunti; } // recipients that it has left for
    QString rifiutati() const { return m_rifiutati; } // a line for each refused address

private:
    bool prova() const { return !m_richiesta.indirizzoDiProva.isEmpty(); }
    Posta::Messaggio corpo() const;
    void avanza() const;
    void pausa(std::chrono::seconds durata) const;
    bool invia(Lotto &lotto); // False when no message has left
    std::optional<QByteArray> spedisci(Lotto &lotto, Posta::Messaggio messaggio);
    QByteArray consegna(Lotto &lotto, const Posta::Messaggio &messaggio);
    bool spedireDiNuovo(const Lotto &lotto, const Posta::EsitoIgnoto &errore) const;
    bool togli(Lotto &lotto, const QString &indirizzo, bool casellaPiena = false);
    void primaDiRiprovare(int rifiuti, const QString &errore) const;
    void registra(const Lotto &lotto, bool conAllegati);
    void archivia(const QByteArray &eml) const;
    void salvaCopia() const;

    const Coda &m_coda;
    const Sessione &m_sessione;
    const RichiestaInvio &m_richiesta;
    const QChar m_canale;
    const std::unique_ptr<Database> m_posta;
    clsEmail m_email;
    const Posta::Messaggio m_corpo;

    int m_percento = 0;
    int m_raggiunti = 0;
    std::optional<Registrato> m_invio;
    QList<Posta::Indirizzo> m_serviti;
    QByteArray m_ultimo;
    QString m_rifiutati;
};

} // namespace Spedizione
