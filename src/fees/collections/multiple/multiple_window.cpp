/*
 * Shows the open dues of one year and of the chosen groups in a grid, and has the ticked ones paid
 * on one date. trova checks the criteria and elenca fills the grid; ticks then pass through
 * segnata or segnaTutte, which keep m_causali and the grid's causale column in step. conferma
 * joins the ticked rows with those texts, calls riscuoti and lists again. Each new list starts
 * without causali.
 */
#include "core/setting_names.h"
#include "fees/collections/multiple/multiple_collection.h"
#include "fees/common/fee_fields.h"
#include "fees/common/marks.h"
#include "registers/common/status/distant_day.h"
#include "ui/progress.h"

#include <QScopedValueRollback>

using namespace Quote;

// Lists the open dues of a year and closes those that the user ticks.
class frmQuoteMultiple : public Finestra
{
public:
    frmQuoteMultiple(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void trova();
    void elenca();
    void segnaTutte(bool si);
    void segnata(int riga);
    void conferma();

    CampoCifre *m_anno = new CampoCifre(u"txtAnno"_s);
    CampoOpzioni *m_gruppo;
    Griglia *m_quote;
    QPushButton *m_tutte = pulsante(u"cmdSel0"_s, u"Sel. Tutti"_s, [this] { segnaTutte(true); });
    QPushButton *m_nessuna = pulsante(u"cmdSel1"_s, u"Sel. Nessuno"_s, [this] { segnaTutte(false); });
    CampoSpunta *m_conCausale = conNome(u"chkCausale"_s, new CampoSpunta(u"Richiedi &causale"_s));
    CampoSpunta *m_flusso = conNome(u"chkFlusso"_s, new CampoSpunta(u"Genera un flusso per la contabilità"_s));
    CampoData *m_data = nuovaData(u"FldData"_s);
    // Written by segnata and read by conferma. It is keyed by progressivo, so an entry does not
    // depend on where its row stands in the grid.
    QHash<qint64, QString> m_causali; // by due
    // Also set while all are unticked. It keeps the dataChanged handler from calling segnata,
    // which could ask for a causale row by row.
    bool m_inBlocco = false; // all rows are being ticked at once
};

static const Catalogo::Voce<frmQuoteMultiple> voce(u"frmQuoteMultiple", Area::Quote);

frmQuoteMultiple::frmQuoteMultiple(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Riscossione Multipla"_s);
    // Each letter of a value stands for one group, and elenca takes them one by one: "CPEA" lists
    // professionals, trainees, Elenco S. and companies, in that order. No option is chosen at
    // first, which trova refuses.
    m_gruppo = conNome(u"OptScelta"_s, new CampoOpzioni({{sessione.edizione.professionistiBreve, u"C"_s},
                                                         {u"Elenco S."_s, u"E"_s},
                                                         {u"Praticanti"_s, u"P"_s},
                                                         {u"Società STP"_s, u"A"_s},
                                                         {u"Tutti"_s, u"CPEA"_s}},
                                                        {}, Qt::Horizontal));
    m_quote = conNome(u"GrdDovuto"_s, new Griglia({colonnaSegni(u"✓"_s),
                                                   {u"nominativo"_s, u"Cognome e Nome"_s, 32},
                                                   {u"tipo"_s, u"Tipo"_s, 18},
                                                   {u"cd_fiscale"_s, u"Codice Fiscale"_s, 21},
                                                   {u"importo"_s, u"Importo"_s, 10, Formato::Euro},
                                                   {u"dt_scadenza"_s, u"Scadenza"_s, 10, Formato::Data},
                                                   {.chiave = u"pr_rata"_s, .titolo = u"Rata"_s, .centrata = true},
                                                   {u"causale"_s, u"Causale"_s, 24}}));
    m_quote->setToolTip(u"Cliccare sulla riga desiderata per selezionare (deselezionare) la quota"_s);
    ModelloGriglia *righe = m_quote->modello();
    righe->impostaSegnabile(true);
    m_flusso->setChecked(sessione.impostazioni(Impostazioni::GeneraFlussoCoGe));
    for (Campo *richiesto : std::array<Campo *, 2>{m_anno, m_data})
        richiesto->segnaObbligatorio(true);
    QPushButton *conferma = pulsante(u"butConferma"_s, u"C&onferma"_s, [this] { this->conferma(); });
    conferma->setToolTip(u"Memorizza la riscossione delle quote selezionate"_s);
    // Without the right to modify, a user can still search and tick, but not confirm.
    conferma->setEnabled(sessione.utente.puo(Area::Quote, Modificare));
    disponi(this,
            Colonna{Fila{etichetta(u"A&nno"_s, m_anno), m_anno, m_gruppo,
                         pulsante(u"butTrova"_s, u"&Trova"_s, [this] { trova(); }), Spazio{}},
                    m_quote, Fila{m_conCausale, m_flusso, Spazio{}, etichetta(u"&Data Versamento"_s, m_data), m_data},
                    Pulsanti{{m_tutte, m_nessuna}, {conferma, uscita(u"butAnnulla"_s, u"&Annulla"_s)}}});
    quando(m_anno, &QLineEdit::returnPressed, [this] { trova(); });
    // Goes straight to elenca, without the checks of trova, so that a group can be chosen before
    // the year without a complaint.
    quando(m_gruppo, &CampoOpzioni::cambiata, [this] { elenca(); });
    // Ticks made under the other setting are dropped with their causali, so those ticked one by
    // one afterwards all follow the same rule.
    quando(m_conCausale, &QCheckBox::toggled, [this] { segnaTutte(false); });
    quando(m_quote, &QTableView::clicked, [righe](const QModelIndex &cella) {
        if (cella.column() != 0) // there the tick itself takes the click
            righe->segna(cella.row(), !righe->segnata(cella.row()));
    });
    // Both a click on the tick and one elsewhere in the row end here. Only the tick's role counts,
    // because segnata itself writes into this model.
    quando(righe, &QAbstractItemModel::dataChanged,
           [this](const QModelIndex &cella, const QModelIndex &, const QList<int> &ruoli) {
               if (!m_inBlocco && ruoli.contains(Qt::CheckStateRole))
                   segnata(cella.row());
           });
    // With no group chosen yet this runs no query; it only disables the empty grid and its two
    // buttons.
    elenca();
    resize(sizeHint().width(), 560);
}

void frmQuoteMultiple::trova()
{
    esigi(m_anno->intero() >= 1900, u"Attenzione, anno da elaborare non selezionato!"_s, m_anno, Icona::Informazione,
          u"Ricerca quote"_s);
    esigi(!m_gruppo->valore().toString().isEmpty(), u"Scegliere di chi cercare le quote, o \"Tutti\"!"_s, m_gruppo,
          Icona::Informazione, u"Ricerca quote"_s);
    elenca();
}

void frmQuoteMultiple::elenca()
{
    const Clessidra attesa;
    std::vector<Soggetti> gruppi;
    for (const QChar lettera : m_gruppo->valore().toString())
        gruppi.push_back(soggettiDi({.classe = lettera, .elencoSpeciale = lettera == u'E'}));
    m_causali.clear();
    // No group gives an empty condition, which is no statement to run, so the grid is then left as
    // it is.
    if (const Condizione sql = sqlQuoteAperte(sessione().edizione, m_anno->intero(), gruppi); !sql.vuota())
        m_quote->mostra(db(), sql.testo, sql.valori);
    for (QWidget *controllo : std::initializer_list<QWidget *>{m_quote, m_tutte, m_nessuna})
        controllo->setEnabled(m_quote->righe() > 0);
}

void frmQuoteMultiple::segnaTutte(bool si)
{
    // Restored on leaving the method, even through an exception; otherwise single ticks would stay
    // ignored afterwards.
    const QScopedValueRollback inBlocco(m_inBlocco, true);
    ModelloGriglia *righe = m_quote->modello();
    righe->segnaTutte(si);
    // Ticking all asks for no causale and leaves those already typed in place.
    if (si)
        return;
    // The map is emptied first and its old keys are walked. Each row is looked up by progressivo,
    // and only rows that had an entry need their cell cleared.
    for (const qint64 dovuta : std::exchange(m_causali, {}).keys())
        righe->imposta(righe->cerca(u"progressivo"_s, dovuta), u"causale"_s, QString());
}

void frmQuoteMultiple::segnata(int riga)
{
    ModelloGriglia *righe = m_quote->modello();
    QString causale;
    // A cancelled dialog gives an empty causale and leaves the row ticked. Longer texts are cut:
    // of 300 characters the first 255 remain. Unticking a row skips the question and so blanks its
    // causale.
    if (righe->segnata(riga) && m_conCausale->isChecked())
        causale = dialogo().chiediTesto(u"Inserire la causale"_s, u"Causale"_s).value_or(QString()).left(255);
    m_causali[righe->record(riga).lungo(u"progressivo")] = causale;
    righe->imposta(riga, u"causale"_s, causale);
}

void frmQuoteMultiple::conferma()
{
    const QString titolo = u"Aggiornamento quote"_s;
    esigi(!m_data->vuoto(), u"La data è obbligatoria!"_s, m_data, Icona::Informazione, titolo);
    esigi(m_data->valida(), u"Data non corretta"_s, m_data, Icona::Informazione, titolo);
    confermaLontane(dialogo(), {m_data});
    proseguiSe(dialogo().conferma(u"Confermi la chiusura automatica delle quote contrassegnate?"_s, u"Attenzione!"_s));
    std::vector<DaRiscuotere> quote;
    // Rows ticked all at once may have no entry in m_causali; value() then gives an empty causale.
    for (const Record &riga : righeSegnate(*m_quote))
        quote.push_back({riga.lungo(u"progressivo"), m_causali.value(riga.lungo(u"progressivo"))});
    // The lambda limits the life of the hourglass, which is gone before the message with the
    // totals waits for the user.
    const Riscosse riscosse = [&] {
        const Clessidra attesa;
        return riscuoti(sessione(), quote, m_data->data(), m_flusso->isChecked());
    }();
    m_esito.confermato = true;
    // The dues just paid in full are no longer open and drop out of the list; their causali go
    // too.
    elenca();
    dialogo().mostra(u"Versamenti registrati: %1\nImporto totale: %2"_s.arg(QString::number(riscosse.quante),
                                                                            riscosse.totale.conSimbolo()),
                     Icona::Informazione, titolo);
}
