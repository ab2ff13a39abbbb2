/*
 * Shows a grid of groups in one of two modes, fixed at construction by whether the opening carries
 * a class. With a class it lists one person's memberships, with extra columns for office and
 * appointment, and picks nothing. Without one it runs the search passed in the opening's data and
 * hands the chosen code back through m_esito. Both modes load through CaricaGruppi(), which runs
 * again whenever the check box for ceased groups changes.
 */
#include "registers/lists/list_window.h"
#include "registers/other/groups/groups.h"
#include "ui/fields.h"

// The groups of the person whose class and key it is given; without a class, those that a Gruppi::Ricerca finds. It
// declines when there are none.
class frmLGrup : public FinestraElenco
{
public:
    frmLGrup(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento etichette();
    void CaricaGruppi();
    void SelezionaGruppo();

    const bool m_persona;
    CampoSpunta *m_cessati = conNome(u"chkCessati"_s, new CampoSpunta(u"&Visualizza anche i gruppi cessati"_s));
};

static const Catalogo::Voce<frmLGrup> voce(u"frmLGrup", Area::Libera);

frmLGrup::frmLGrup(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraElenco(sessione, apertura, padre, u"G"_s), m_persona(!apertura.classe.isEmpty())
{
    setWindowTitle(u"Selezione Gruppi di lavoro"_s);
    std::vector<ColonnaGriglia> colonne{{u"ds_descrizione"_s, u"Denominazione"_s, m_persona ? 40 : 60},
                                        {u"dt_istituzione"_s, u"Dt.Istituzione"_s, 14, Formato::Data},
                                        {u"dt_cessazione"_s, u"Dt.Cessazione"_s, 14, Formato::Data}};
    // dellaPersona() supplies these three columns; a search selects from gruppi alone.
    if (m_persona)
        colonne.insert(colonne.end(), {{u"ds_carica"_s, u"Carica"_s, 20},
                                       {u"Responsabile"_s, u"Responsabile"_s},
                                       {u"dt_nomina"_s, u"Dt.Resp."_s, 12, Formato::Data}});
    conNome(u"dbgGruppi"_s, m_elenco)->impostaColonne(colonne);
    QPushButton *seleziona = pulsante(u"cmdSeleziona"_s, u"&Seleziona"_s, [this] { SelezionaGruppo(); });
    disponi(this, Colonna{Gruppo{u"Gruppi di lavoro", Colonna{m_elenco, m_cessati}}, etichette(),
                          Pulsanti{{}, {seleziona, uscita(u"ButEsci"_s)}}});
    seleziona->setVisible(!m_persona);
    if (m_persona) { // who is only in ceased groups is shown those
        // When the query without ceased groups finds no row, the box starts checked. It is set
        // before toggled is connected, so this does not load the list a first time ahead of the
        // call below.
        const Condizione attuali = Gruppi::dellaPersona(apertura.classe, apertura.cdMatr, false);
        m_cessati->setChecked(!db().esiste(attuali.testo, attuali.valori));
    }
    quando(m_elenco, &Griglia::scelta, [this] { SelezionaGruppo(); });
    quando(m_cessati, &QCheckBox::toggled, [this] { CaricaGruppi(); });
    CaricaGruppi();
}

Elemento frmLGrup::etichette()
{
    QPushButton *tutti = pulsanteEtichette(u"ButEticTot"_s, u"&Tutti i gruppi"_s, [this] {
        proseguiSe(m_elenco->righe() > 0);
        return tutteLeRighe();
    });
    QPushButton *scelti =
        pulsanteEtichette(u"ButEtic"_s, u"&Gruppi selezionati"_s, [this] { return m_elenco->selezionate(); });
    // possibile keeps the state in which the button was created, so that a selection cannot enable
    // a button that was disabled from the start.
    const auto adatta = [this, scelti, possibile = scelti->isEnabled()] {
        scelti->setEnabled(possibile && m_elenco->selectionModel()->hasSelection());
    };
    quando(m_elenco->selectionModel(), &QItemSelectionModel::selectionChanged, adatta);
    quando(m_elenco, &Griglia::rigaCambiata, adatta);
    const Gruppo cornice{u"Prenotazione etichette", Fila{tutti, scelti, Spazio{}}};
    conNome(u"etichette"_s, cornice.riquadro())->setEnabled(sessione().utente.puo(Area::Etichette, Aprire));
    if (m_persona)
        cornice.riquadro()->hide();
    return cornice;
}

void frmLGrup::CaricaGruppi()
{
    const bool cessati = m_cessati->isChecked();
    // An opening without a search gives an empty Ricerca, which adds no criteria and so lists
    // every group the box admits.
    const Condizione sql = m_persona ? Gruppi::dellaPersona(apertura().classe, apertura().cdMatr, cessati)
                                     : apertura().dati.comeOVuoto<Gruppi::Ricerca>().istruzione(cessati);
    m_elenco->mostra(db(), sql.testo, sql.valori);
    // This also runs after each toggle: clearing the box for a person who is only in ceased groups
    // brings up the refusal with the grid already reloaded.
    esigi(m_elenco->righe() > 0,
          m_persona ? u"La persona non fa parte di alcun gruppo/commissione"_s : u"Nessun gruppo/commissione trovati"_s,
          {}, Icona::Informazione, sessione().edizione.titoloEnte);
}

void frmLGrup::SelezionaGruppo()
{
    const auto gruppo = m_elenco->corrente();
    // scelta is connected in both modes, so the person's list, which has nothing to hand back, is
    // turned away here.
    if (m_persona || !gruppo)
        return;
    m_esito.classe = u"G"_s;
    m_esito.cdMatr = gruppo->intero(u"cd_matr");
    m_esito.confermato = true;
    close();
}
