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

    const Notifiche::Pratica m_pratica;
    CampoTesto *m_protocollo = conNome(u"protonotifica"_s, new CampoTesto(10));
    Griglia *m_notifiche = new Griglia({{u"ds_notifica"_s, u"Notifica"_s, 64}});
};

static const Catalogo::Voce<frm10> voce(u"frm10", Area::AlboPratiche);

frm10::frm10(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_pratica(Notifiche::leggi(sessione.db, apertura.classe, apertura.riga, apertura.cdMatr))
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(sessione.collegio.nome + u" - Notifiche"_s);
    auto *nome = conNome(u"cognomenome"_s, new CampoTesto);
    nome->imposta(m_pratica.nome);
    nome->soloLettura(true);
    m_protocollo->imposta(m_pratica.protocollo);
    m_protocollo->soloLettura(m_pratica.notificata);
    QPushButton *stampa = pulsante(u"stampa"_s, u"&Stampa"_s, [this] { this->stampa(); });
    disponi(this, Colonna{Modulo{{u"Cognome e Nome", nome}, {u"Numero di &protocollo della notifica", m_protocollo}},
                          m_notifiche, Pulsanti{{}, {stampa, uscita(u"esci"_s, u"&Uscita"_s)}}});
    const Condizione elenco = Notifiche::elenco(m_pratica);
    m_notifiche->mostra(db(), elenco.testo, elenco.valori);
    stampa->setEnabled(m_notifiche->righe() > 0 && Catalogo::apribile(sessione, u"frmStampaLettere"_s));
    quando(m_notifiche, &Griglia::scelta, [stampa] { stampa->click(); });
}

void frm10::stampa()
{
    const auto notifica = m_notifiche->corrente();
    if (!notifica)
        return;
    const Passaggio lettera = Catalogo::apri(sessione(), u"frmStampaLettere"_s,
                                             {.operazione = m_pratica.classe == u"P" ? u"P"_s : u"A"_s,
                                              .classe = m_pratica.classe,
                                              .cdMatr = m_pratica.cdMatr,
                                              .nrAlbo = m_pratica.nrAlbo,
                                              .elencoSpeciale = m_pratica.elencoSpeciale,
                                              .titolo = notifica->testo(u"ds_notifica"),
                                              .dati = RichiestaLettera{.modello = notifica->testo(u"cd_rep_nome")}},
                                             this);
    if (!lettera.confermato || m_pratica.notificata)
        return;
    Notifiche::segna(db(), m_pratica, m_protocollo->testo());
    m_protocollo->soloLettura(true);
    m_esito.confermato = true;
}
