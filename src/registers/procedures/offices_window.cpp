#include "core/window.h"
#include "registers/common/people/web_flag.h"
#include "registers/procedures/offices.h"
#include "registers/procedures/procedure_fields.h"
#include "ui/fields.h"
#include "ui/grid.h"
#include "ui/lists.h"

// The council offices of a member.
class frmcaric : public Finestra
{
public:
    frmcaric(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void conferma();
    void elimina();
    void fatto();

    Griglia *m_elenco;
    CampoLista *m_carica = new CampoLista;
    CampoData *m_dal = new CampoData;
    CampoData *m_al = new CampoData;
};

static const Catalogo::Voce<frmcaric> voce(u"frmcaric", Area::AlboPratiche);

frmcaric::frmcaric(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_elenco(new Griglia({{u"ds_tip_evento"_s, u"Carica"_s, 32},
                            {u"dt_evento"_s, u"Dal"_s, 12, Formato::Data},
                            {u"dt_dec_canc"_s, u"Al"_s, 12, Formato::Data}}))
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(u"Gestione Cariche"_s);
    QPushButton *conferma = pulsante(u"conferma"_s, u"&Conferma"_s, [this] { this->conferma(); });
    QPushButton *elimina = pulsante(u"cancella"_s, u"Ca&ncella"_s, [this] { this->elimina(); });
    riempiLista(m_carica, db(), u"SELECT ds_tip_evento, cd_tip_evento FROM tb_cariche ORDER BY ds_tip_evento"_s);
    m_dal->setObjectName(u"dal"_s);
    m_al->setObjectName(u"al"_s);
    disponi(this, Colonna{intestazioneMembro(sessione, apertura.cdMatr), m_elenco,
                          Gruppo{u"Nuova carica", Quadro{{{u"Ca&rica", m_carica}, {u"&Dal", m_dal}, {u"&Al", m_al}}}},
                          Fila{elimina, Spazio{}, conferma, pulsante(u"esci"_s, u"&Uscita"_s, [this] { close(); })}});
    const bool modifica = sessione.utente.puo(Area::AlboPratiche, Modificare);
    conferma->setEnabled(modifica);
    elimina->setEnabled(modifica);
    carica();
    m_carica->setFocus();
}

void frmcaric::carica()
{
    m_elenco->mostra(db(), Cariche::elenco, apertura().cdMatr);
}

void frmcaric::conferma()
{
    if (!m_carica->scelto())
        return m_carica->showPopup();
    for (CampoData *data : {m_dal, m_al}) {
        if (data->errato() || (data == m_dal ? data->vuoto() : !data->vuoto() && m_al->data() < m_dal->data())) {
            dialogo().mostra(u"La data digitata non e' corretta !"_s, Icona::Errore, sessione().edizione.titoloEnte);
            return data->setFocus();
        }
    }
    Cariche::assegna(sessione(), apertura().cdMatr, m_carica->codice().toString(), m_dal->data(), m_al->data());
    fatto();
    m_dal->clear();
    m_al->clear();
}

void frmcaric::elimina()
{
    const auto riga = m_elenco->corrente();
    if (!riga || !dialogo().conferma(u"Vuoi cancellare la riga selezionata?"_s))
        return;
    Cariche::elimina(sessione(), riga->lungo(u"riga"));
    fatto();
}

void frmcaric::fatto()
{
    FlagWeb::imposta(sessione(), apertura().cdMatr);
    m_esito.confermato = true;
    carica();
    dialogo().mostra(u"Operazione correttamente eseguita"_s, Icona::Informazione, sessione().edizione.titoloEnte);
}
