#pragma once

#include "mail/sending/message/message_fields.h"
#include "ui/grid.h"

namespace Spedizione {

// What the two sending windows share: a list of recipients with its row actions and its summary, and the message.
class FinestraInvio : public Finestra
{
protected:
    // Where the two have words of their own.
    struct Parole
    {
        QString correnti; // "dati caricati"
        QString titoloCorrenti; // "Dati Caricati"
        QString nessunaEmail;
        Rifiuto elencoVuoto;
        QString nessunaSegnata;
    };
    FinestraInvio(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, Coda::Tabella tabella,
                  Parole parole);

    bool puoChiudere() override;
    void showEvent(QShowEvent *evento) override;
    bool eventFilter(QObject *oggetto, QEvent *evento) override;

    // The grid under its title, over the buttons that add and delete rows.
    Elemento elenco(std::vector<ColonnaGriglia> colonne);
    Elemento riepilogo(const QString &canali); // those of "PFEC" that it counts
    QList<QAction *> vociDeiLotti();
    template<class C> C *soloSulLotto(C *controllo)
    {
        m_delLotto << controllo;
        return controllo;
    }
    void AbilitaInvio(bool si);

    // The list handed over last; with the channel, after it has found the addresses.
    Coda corrente() const;
    Coda consegnata(QChar canale) const;
    QChar canaleConsegnato() const { return apertura().operazione.leftJustified(1).front(); }
    void mostraElenco(const Coda &elenco); // with its message
    void mostraRighe(const Coda &elenco); // under the message that is there
    // At the user's wish: what he has written stays, or he is asked.
    void passaA(const Coda &elenco);
    void accogli(const Coda &elenco); // the same for recipients that have just come
    virtual void PulisciMessaggio() { m_messaggio.PulisciMessaggio(); }
    virtual void ricarica(); // the rows alone
    virtual void eliminaRiga(qint64 riga);
    virtual void cellaScelta(const Record &riga, const QString &colonna, bool conAvviso);
    void InviaEtichette();
    void esigiConfermaEliminazione(const QString &domanda) const; // of a whole list

    static Elemento affiancati(const Elemento &messaggio, const Elemento &accanto);

    Coda m_coda;
    CaselleMessaggio m_messaggio;
    Griglia *m_elenco = conNome(u"dbgElenco"_s, new Griglia);
    Scritta *m_titolo = conNome(u"lblElenco"_s, new Scritta);

private:
    bool tuttoApplicato() const;
    bool puoLasciareIlMessaggio() const;
    bool esistonoRecenti() const;
    void ProponiDatiRecenti();
    void scegliRecente();
    void AggiornaTotali();
    void agisciSullaCella(bool conAvviso);
    void cambiaCanale(qint64 riga, QChar canale, bool conAvviso);
    void aggiungiDestinatari();
    void eliminaLotto(bool recenti);
    void eliminaCorrente();
    void eliminaSegnate();
    void eliminaTipo(QChar canale, const QString &nome);

    const Parole m_parole;
    Griglia *m_totali = conNome(u"grdTotali"_s, new Griglia);
    QString m_canaliContati;
    QList<QWidget *> m_delLotto;
    QList<QAction *> m_vociRecenti;
    int m_passo = 0; // of the round that double clicks on TIPO make through the channels
    bool m_mostrata = false;
};

} // namespace Spedizione
