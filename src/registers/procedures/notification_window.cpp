/*
 * Lists the notices that fit one application and opens the letter window for the chosen one, with
 * its template and the protocol number from the field. The application is read once, when the
 * window opens, and the rights, the list and the letter all rest on that copy. The number is
 * stored with the application after the letter has been confirmed, and only for a user who may
 * modify it.
 */
#include "core/window.h"
#include "letters/engine/letter_request.h"
#include "registers/procedures/notifications.h"
#include "ui/fields.h"
#include "ui/grid.h"

// Writes the notice of a decision and keeps its protocol number with the application, whose row it is given.
class frm10 : public Finestra
{
public:
    frm10(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void stampa();
    // Depends on the class in m_pratica, which is why the application is read in the initializer
    // list and the right is asked for in the constructor's body.
    bool puo(int diritto) const
    {
        return sessione().utente.puo(m_pratica.classe == u"P" ? Area::PraticantiPratiche : Area::AlboPratiche, diritto);
    }

    const Notifiche::Pratica m_pratica;
    CampoTesto *m_protocollo = conNome(u"protonotifica"_s, new CampoTesto(10));
    Griglia *m_notifiche = conNome(u"elenco"_s, new Griglia({{u"ds_notifica"_s, u"Notifica"_s, 64}}));
};

static const Catalogo::Voce<frm10> voce(u"frm10", Area::Libera); // the right is that of the person's class

frm10::frm10(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_pratica(Notifiche::leggi(sessione.db, apertura.classe, apertura.riga, apertura.cdMatr))
{
    esigi(puo(Aprire), u"Mancano i diritti per aprire questa finestra."_s);
    if (apertura.titolo.isEmpty())
        setWindowTitle(sessione.collegio.nome + u" - Notifiche"_s);
    m_protocollo->imposta(m_pratica.protocollo);
    m_protocollo->soloLettura(!puo(Modificare));
    QPushButton *stampa = pulsante(u"stampa"_s, u"&Stampa"_s, [this] { this->stampa(); });
    auto *nessuna = new Scritta(u"Per una pratica in questo stato non è prevista alcuna notifica."_s);
    disponi(this, Colonna{Intestazione{{u"Cognome e Nome", conNome(u"cognomenome"_s, new Scritta(m_pratica.nome))}},
                          Modulo{{u"Numero di &protocollo della notifica", m_protocollo}}, m_notifiche, nessuna,
                          Pulsanti{{}, {stampa, uscita(u"esci"_s, u"&Uscita"_s)}}});
    const Condizione elenco = Notifiche::elenco(m_pratica);
    m_notifiche->mostra(db(), elenco.testo, elenco.valori);
    nessuna->setVisible(m_notifiche->righe() == 0);
    // An empty list shows the explanation instead and leaves nothing to print. The button is also
    // off when the letter window itself cannot be opened.
    stampa->setEnabled(m_notifiche->righe() > 0 && Catalogo::apribile(sessione, u"frmStampaLettere"_s));
    // Goes through the button instead of calling stampa() directly: click() does nothing on a
    // disabled button, so a choice in the list obeys the same conditions.
    quando(m_notifiche, &Griglia::scelta, [stampa] { stampa->click(); });
}

void frm10::stampa()
{
    const auto notifica = m_notifiche->corrente();
    if (!notifica)
        return;
    // The operation is P for a trainee and A for anybody else, while the class travels unchanged
    // beside it. The protocol number is the one now in the field, which may differ from the stored
    // one.
    const Passaggio lettera = Catalogo::apri(sessione(), u"frmStampaLettere"_s,
                                             {.operazione = m_pratica.classe == u"P" ? u"P"_s : u"A"_s,
                                              .classe = m_pratica.classe,
                                              .cdMatr = m_pratica.cdMatr,
                                              .nrAlbo = m_pratica.nrAlbo,
                                              .elencoSpeciale = m_pratica.elencoSpeciale,
                                              .titolo = notifica->testo(u"ds_notifica"),
                                              .dati = RichiestaLettera{.modello = notifica->testo(u"cd_rep_nome"),
                                                                       .domanda = m_pratica.riga,
                                                                       .protocollo = m_protocollo->testo()}},
                                             this);
    // Without the right to modify, the letter can still be made, but the application keeps its old
    // number and state.
    if (!lettera.confermato || !puo(Modificare))
        return;
    Notifiche::segna(db(), m_pratica, m_protocollo->testo());
    m_esito.confermato = true;
}
