/*
 * Searches members' payments by period, type and printing state, and prints the receipts of the
 * ticked ones. The mode decides which days elencaGiorni offers; cerca turns the fields into a
 * RicercaRicevute, has elencaRicevute fill a temporary table and shows that in the grid. stampa
 * sends the ticked keys to the printer set up in impostaStampante, or else to one opened by the
 * name in the list. That setup lives in m_impostata and is lost when another printer is selected.
 */
#include "fees/collections/receipts/receipt_prints.h"
#include "fees/common/marks.h"
#include "registers/common/codes/code_lists.h"
#include "ui/enter_key.h"
#include "ui/progress.h"

#include <QPrinter>

using namespace Quote;

// Finds members' payments and prints the receipts of those that the user ticks.
class frmQuoteStampaRicevute : public Finestra
{
public:
    frmQuoteStampaRicevute(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // Static because it runs in the initializers of the fields below, before the window is
    // complete.
    static CampoLista *filtro(const QString &nome, std::vector<VoceLista> voci);
    bool diIscrizione() const { return m_modo->valore() == u"0"_s; }
    void elencaGiorni();
    void cerca();
    void impostaStampante();
    void stampa();

    CampoLista *m_pagamento = filtro(u"cmbTipoPagamento"_s, Elenchi::tipiPagamento(db()));
    CampoLista *m_versamento = filtro(u"cmbTipoVersamento"_s, Elenchi::tipiVersamento(db()));
    // The codes are turned by cerca into the optional flag of the search: "0" becomes false, "1"
    // true and "2" no filter.
    CampoOpzioni *m_stampate = conNome(
        u"optStampato"_s,
        new CampoOpzioni({{u"da stampare"_s, u"0"_s}, {u"già stampate"_s, u"1"_s}, {u"tutte"_s, u"2"_s}}, u"0"_s));
    CampoOpzioni *m_modo =
        conNome(u"optStato"_s, new CampoOpzioni({{u"Ricevute relative ad iscrizioni deliberate nel periodo"_s, u"0"_s},
                                                 {u"Ricerca su tutte le quote pagate nel periodo"_s, u"1"_s}},
                                                u"0"_s));
    CampoLista *m_dal = conNome(u"cmbDate0"_s, new CampoLista);
    CampoLista *m_al = conNome(u"cmbDate1"_s, new CampoLista);
    QPushButton *m_ricerca = pulsante(u"cmdRicerca"_s, u"&Ricerca"_s, [this] { cerca(); });
    Griglia *m_elenco =
        conNome(u"lvwElenco"_s, new Griglia({colonnaSegni({}),
                                             {u"nominativo"_s, u"Cognome e nome"_s, 30},
                                             {u"nr_ricevuta"_s, u"Nr. ricevuta"_s},
                                             {u"dt_versamento"_s, u"Data ricevuta"_s, 10, Formato::Data},
                                             {u"ip_versatoEuro"_s, u"Importo"_s, 10, Formato::Euro},
                                             {u"nr_collegio"_s, u"Nr. iscrizione"_s},
                                             {.chiave = u"sezione"_s, .titolo = u"Sez."_s, .centrata = true},
                                             {.chiave = u"stampata"_s, .titolo = u"Stamp."_s, .centrata = true},
                                             {u"ds_tip_pagamento"_s, u"Pagamento"_s, 16},
                                             {u"ds_tip_versamento"_s, u"Versamento"_s, 16}}));
    QGroupBox *m_risultato;
    CampoLista *m_stampanti = conNome(u"cmbStampanti"_s, new CampoLista);
    // Null means that stampa opens a printer by the name in the list. Once set, it serves each
    // later printing until the list changes.
    std::unique_ptr<QPrinter> m_impostata; // the chosen printer, once the user has set it up
};

static const Catalogo::Voce<frmQuoteStampaRicevute> voce(u"frmQuoteStampaRicevute", Area::Quote);

frmQuoteStampaRicevute::frmQuoteStampaRicevute(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Stampa ricevute"_s);
    for (const QString &nome : dialogo().stampanti())
        m_stampanti->aggiungi(nome, nome);
    m_stampanti->imposta(dialogo().stampantePredefinita());
    const Elemento segni =
        pulsantiSegni(*this, m_elenco, u"cmdSelParziale"_s,
                      {u"Seleziona &tutto"_s, u"Deseleziona t&utto"_s, u"&Seleziona"_s, u"&Deseleziona"_s});
    m_risultato = conNome(u"fraElenco"_s, Gruppo{u"Risultato della ricerca", Colonna{segni, m_elenco}}.riquadro());
    QPushButton *stampa = pulsante(u"cmdStampa1"_s, u"Stam&pa"_s, [this] { this->stampa(); });
    const Fila criteri{Gruppo{u"Filtro", Colonna{m_modo, Quadro{{{u"dalla data", m_dal}, {u"alla data", m_al}}}}},
                       Gruppo{u"Stato ricevuta", m_stampate},
                       Colonna{Modulo{{u"Tipo pagamento", m_pagamento}, {u"Tipo versamento", m_versamento}},
                               Fila{Spazio{}, m_ricerca}}};
    disponi(
        this,
        Colonna{Gruppo{u"Ricerca ricevute", criteri}, m_risultato,
                Pulsanti{{etichetta(u"Stampante"_s, m_stampanti), m_stampanti,
                          pulsante(u"cmdImpostazioniStampante"_s, u"&Impostazioni"_s, [this] { impostaStampante(); })},
                         {stampa, uscita(u"cmdEsci"_s, u"&Esci"_s)}}});
    stampa->setEnabled(false);
    TastoInvio::escludi(stampa);
    ModelloGriglia *righe = m_elenco->modello();
    // Captures the two pointers by value, since it is called long after the constructor's local
    // variables are gone.
    const auto adatta = [=] { stampa->setEnabled(!righe->segnate().isEmpty()); };
    quando(righe, &ModelloGriglia::segniCambiati, adatta);
    // A new list replaces the rows without a tick being touched, so the button has to be judged
    // again here too.
    quando(righe, &QAbstractItemModel::modelReset, adatta);
    quando(m_elenco, &Griglia::scelta,
           [this, righe] { righe->segna(m_elenco->rigaCorrente(), !righe->segnata(m_elenco->rigaCorrente())); });
    quando(m_modo, &CampoOpzioni::cambiata, [this] { elencaGiorni(); });
    // A setup belongs to the printer it was made for. impostaStampante also triggers this when it
    // moves the list to the printer picked in the dialog.
    quando(m_stampanti, &QComboBox::currentIndexChanged, [this] { m_impostata.reset(); });
    // Needed once by hand, as the mode has not changed yet and the date lists are still empty.
    elencaGiorni();
}

// Its last entry, the empty one, is no filter.
CampoLista *frmQuoteStampaRicevute::filtro(const QString &nome, std::vector<VoceLista> voci)
{
    voci.push_back({});
    CampoLista *lista = conNome(nome, nuovaLista(voci));
    // The empty entry was added last, so the window opens without this filter. Its empty code adds
    // no condition in sqlRicevute.
    lista->setCurrentIndex(lista->count() - 1);
    return lista;
}

void frmQuoteStampaRicevute::elencaGiorni()
{
    std::vector<VoceLista> giorni;
    for (const QDate giorno : giorniRicevute(db(), diIscrizione()))
        giorni.push_back({testoData(giorno), giorno});
    for (CampoLista *lista : {m_dal, m_al}) {
        lista->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon); // thousands of days, all as wide
        riempiLista(lista, giorni);
        // The days come latest first, so both lists start on the same one: if the latest is 12
        // May, the period proposed is 12 May alone.
        lista->setCurrentIndex(0);
    }
    // Without days both date lists are empty and a search would have no period.
    m_ricerca->setEnabled(!giorni.empty());
}

void frmQuoteStampaRicevute::cerca()
{
    const Clessidra attesa;
    const int stampate = m_stampate->valore().toInt();
    // The values follow the order of the fields in RicercaRicevute; both dates and both types have
    // the same C++ type, so a swap would compile unnoticed.
    const int trovate = elencaRicevute(db(), {diIscrizione(), m_dal->codice().toDate(), m_al->codice().toDate(),
                                              m_pagamento->codice().toString(), m_versamento->codice().toString(),
                                              stampate == 2 ? std::nullopt : std::optional(stampate == 1)});
    // The months were inserted one after the other, each already sorted, so the rowid gives the
    // order by date and receipt number over the whole period.
    m_elenco->mostra(db(), u"SELECT * FROM temp.%1 ORDER BY rowid"_s.arg(tabellaRicevute));
    // Dropped only after the grid has been filled from it; the next search creates it anew.
    db().scarta(tabellaRicevute);
    // After a stop this number can exceed the rows in the grid, because it counts the whole
    // period.
    m_risultato->setTitle(u"Risultato della ricerca (%1)"_s.arg(trovate));
}

void frmQuoteStampaRicevute::impostaStampante()
{
    std::unique_ptr<QPrinter> stampante = dialogo().apriStampante(m_stampanti->currentText());
    // Cancelling leaves an earlier setup in force, as m_impostata has not been touched yet.
    if (!dialogo().scegliStampante(*stampante, 1))
        return;
    // The user may have picked another printer in the dialog. One that is not in the list leaves
    // the selection where it was.
    if (const int scelta = m_stampanti->findText(stampante->printerName()); scelta >= 0)
        m_stampanti->setCurrentIndex(scelta);
    stampante->setPrintRange(QPrinter::AllPages); // all of them are going to be marked as printed
    stampante->setPageRanges({});
    // Must come after the list is moved: that change resets m_impostata and would throw the new
    // setup away.
    m_impostata = std::move(stampante);
}

void frmQuoteStampaRicevute::stampa()
{
    const Clessidra attesa;
    QVariantList versamenti;
    for (const Record &riga : righeSegnate(*m_elenco))
        versamenti << riga.valore(u"progressivo");
    if (m_impostata)
        stampaRicevute(sessione(), versamenti, *m_impostata);
    else
        stampaRicevute(sessione(), versamenti, *dialogo().apriStampante(m_stampanti->currentText()));
}
