/*
 * Lists the fund changes of one member and deletes either the selected rows or the whole list.
 * Both buttons end in the mask's deletion, which checks the selection, asks for confirmation and
 * hands the selected records to CassaPrevidenza::eliminaVariazioni. The grid's selection is
 * therefore the state they share, and it must be set before the deletion starts.
 */
#include "core/editor.h"
#include "national/tax_registry/pension_fund.h"
#include "registers/common/codes/fund_states.h"
#include "ui/grid.h"

// A member's changes of state with the pension fund. His record writes them; here they can be deleted.
class frmVarStatoEppi : public Finestra
{
public:
    frmVarStatoEppi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    std::vector<Record> scelte() const;
    void eliminaTutte();

    // Declared ahead of the grid because members are initialised in this order and the column
    // titles use it.
    const QString m_cassa = StatiCassa::cassa(sessione().edizione);
    Griglia *m_elenco =
        conNome(u"Grid1"_s, new Griglia({{u"progressivo"_s, u"Progr."_s, 0, Formato::Numero},
                                         {u"dt_cambio"_s, u"Data"_s, 12, Formato::Data},
                                         {u"descrizione"_s, u"Stato "_s + m_cassa, 50},
                                         {u"dt_iscrizione"_s, u"Data iscriz. "_s + m_cassa, 0, Formato::Data}}));
    Maschera m_maschera;
};

static const Catalogo::Voce<frmVarStatoEppi> voce(u"frmVarStatoEppi", Area::Albo);

frmVarStatoEppi::frmVarStatoEppi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_maschera(this,
                 {
                     .area = Area::Albo,
                     .blocco = {u"ragioniere"_s, apertura.cdMatr},
                     .comandi = {.modifica = {},
                                 .elimina = {u"cmdElimina0"_s, u"&Elimina Sel."_s},
                                 .conferma = {},
                                 .annulla = {},
                                 .uscita = {u"cmdUscita"_s, u"&Uscita"_s}},
                     .carica = [this] { carica(); },
                     .primaDiEliminare =
                         [this] {
                             // An empty selection is refused here, before the deletion is carried
                             // out.
                             esigi(!scelte().empty(),
                                   u"Attualmente non è possibile selezionare nessuna variazione di stato!"_s);
                         },
                     .domandaElimina = u"Vuoi cancellare gli stati selezionati?"_s,
                     .elimina = [this] { CassaPrevidenza::eliminaVariazioni(db(), this->apertura().cdMatr, scelte()); },
                     .eliminata = u"Operazione correttamente eseguita!"_s,
                     .titoloElimina = u"Attenzione!"_s,
                 })
{
    setWindowTitle(u"Variazioni di stato all'"_s + m_cassa);
    m_elenco->setSelectionMode(QAbstractItemView::ExtendedSelection);
    QPushButton *tutte = pulsante(u"cmdElimina1"_s, u"Elimina &Tutti"_s, [this] { eliminaTutte(); });
    // The extra button is handed to the mask through comeModifica, so the mask governs it together
    // with its own.
    disponi(this, Colonna{m_elenco, m_maschera.pulsanti({m_maschera.comeModifica(tutte)})});
    m_maschera.avvia();
}

void frmVarStatoEppi::carica()
{
    // The state texts travel to the query as one list, in which a state's number is its position
    // counted from 0: state 2 shows the third text. A state that is empty or beyond the end finds
    // no entry and shows as 'Sconosciuto'. The order of StatiCassa::voci therefore matters.
    QVariantList nomi;
    for (const VoceLista &voce : StatiCassa::voci(sessione().edizione))
        nomi << voce.testo;
    m_elenco->mostra(db(),
                     u"SELECT *, COALESCE((SELECT value FROM json_each(?) WHERE key = stato), 'Sconosciuto') "
                     "AS descrizione FROM variazioni_eppi WHERE cd_matr = ? ORDER BY progressivo"_s,
                     comeElenco(nomi), apertura().cdMatr);
}

// The records come from the grid's model, so they hold the values as last loaded; that lets the
// deletion notice a row changed since.
std::vector<Record> frmVarStatoEppi::scelte() const
{
    std::vector<Record> righe;
    for (const int riga : m_elenco->selezionate())
        righe.push_back(m_elenco->modello()->record(riga));
    return righe;
}

// Selecting first lets the usual deletion do the work, with the same check and the same question.
// If the user declines, the rows simply remain selected.
void frmVarStatoEppi::eliminaTutte()
{
    m_elenco->selectAll();
    m_maschera.elimina();
}
