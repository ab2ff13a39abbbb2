/*
 * Runs the search it was opened with once, while it is being built, and lists the fee notes found
 * in a grid. The Seleziona button and the grid's own choice event share one handler. That handler
 * copies the current row's protocol number into m_esito, marks it confirmed and closes the window.
 */
#include "core/window.h"
#include "registers/fee_notes/fee_notes.h"
#include "registers/fee_notes/tariff.h"
#include "ui/grid.h"

// The fee notes that a NoteParcella::Ricerca finds, to pick one.
class selparc : public Finestra
{
public:
    selparc(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);
};

static const Catalogo::Voce<selparc> voce(u"selparc", Area::Parcelle);

selparc::selparc(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Elenco delle parcelle"_s);
    // Amounts go through Tariffa::testo, so they appear grouped and without decimals, and a zero
    // amount leaves the cell blank.
    const auto importo = [](const Record &riga, Cella &cella) {
        cella.testo = Tariffa::testo(riga.lungo(u"ip_parcella"));
    };
    auto *elenco = conNome(u"Grid1"_s, new Griglia({{u"nr_prot"_s, u"Protocollo"_s, 12},
                                                    {u"ds_cognome"_s, sessione.edizione.professione, 26},
                                                    {u"ds_ragsoc"_s, u"Committente"_s, 32},
                                                    {u"nr_parcella"_s, u"Parcella"_s, 12},
                                                    {.chiave = u"ip_parcella"_s,
                                                     .titolo = u"Importo Parcella"_s,
                                                     .formato = Formato::Numero,
                                                     .aspetto = importo},
                                                    {u"ds_lavoro"_s, u"Tipologia Lavoro"_s, 26}}));
    const Condizione sql = apertura.dati.comeOVuoto<NoteParcella::Ricerca>().istruzione();
    elenco->mostra(db(), sql.testo, sql.valori);

    // The result is the text of nr_prot, not the fee note's own number in nr_parcella.
    const auto scegli = [this, elenco] {
        m_esito.testo = elenco->corrente()->testo(u"nr_prot");
        m_esito.confermato = true;
        close();
    };
    QPushButton *seleziona = pulsante(u"cmdSeleziona"_s, u"&Seleziona"_s, scegli);
    // Set after the grid has been filled. The list is loaded only once here, so this state holds
    // for as long as the window is open.
    seleziona->setEnabled(elenco->righe() > 0);
    quando(elenco, &Griglia::scelta, scegli);
    disponi(this, Colonna{elenco, Pulsanti{{}, {seleziona, uscita(u"cmdAnnulla"_s, u"&Annulla"_s)}}});
}
