/*
 * Lets the user choose topics for an entry or a deliberation, working on a SceltaArgomenti that
 * comes with the opening and goes back in m_esito. The base class shows the choice as two lists
 * and refills both from m_scelta after each move; the window for entries can show a tree with tick
 * boxes instead. A derived window first builds its view and then fills it. Its cambiata() decides
 * what a change means: for entries it is confirmed at once, for deliberations only the button
 * confirms it.
 */
#include "core/setting_names.h"
#include "core/window.h"
#include "protocol/service/pickers.h"
#include "protocol/service/topics.h"

using Protocollo::SceltaArgomenti;

namespace {

// The chosen topics beside those still to be had. Takes and hands back a SceltaArgomenti.
class FinestraScelta : public Finestra
{
protected:
    // The query gives id, descr and whether the topic is offered, by name.
    FinestraScelta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, const QString &argomenti);

    QWidget *dueListe();
    void mostraListe();
    void annulla();
    // Called after m_scelta has changed; it is here that the change reaches m_esito.
    virtual void cambiata() = 0;

    SceltaArgomenti m_scelta = apertura().dati.comeOVuoto<SceltaArgomenti>();
    // Both lists are null until dueListe() makes them, so it has to come before mostraListe().
    // With the tree they stay null.
    QListWidget *m_scelti = nullptr;
    QListWidget *m_disponibili = nullptr;

private:
    void sposta(QListWidget *da);

    const QString m_argomenti;
};

FinestraScelta::FinestraScelta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
                               const QString &argomenti)
    : Finestra(sessione, apertura, padre), m_argomenti(argomenti)
{
    setWindowTitle(u"Selezione argomenti"_s);
    m_esito.dati = m_scelta;
}

QWidget *FinestraScelta::dueListe()
{
    m_scelti = conNome(u"lstContenutiSel"_s, new QListWidget);
    m_disponibili = conNome(u"lstContenutiDisp"_s, new QListWidget);
    for (QListWidget *lista : {m_scelti, m_disponibili}) {
        lista->setMinimumSize(280, 280);
        quando(lista, &QListWidget::itemActivated, [this, lista] { sposta(lista); });
    }
    return Fila{Colonna{etichetta(u"Argomenti &selezionati"_s, m_scelti), m_scelti},
                Colonna{Spazio{}, pulsante(u"cmdAggiunge"_s, u"&Aggiungi"_s, [this] { sposta(m_disponibili); }),
                        pulsante(u"cmdToglie"_s, u"&Togli"_s, [this] { sposta(m_scelti); }), Spazio{}},
                Colonna{etichetta(u"Argomenti &disponibili"_s, m_disponibili), m_disponibili}}
        .widget();
}

// A chosen topic that is no longer offered stays chosen.
void FinestraScelta::mostraListe()
{
    const auto aggiungi = [](QListWidget *lista, int id, const QString &testo) {
        (new QListWidgetItem(testo, lista))->setData(Qt::UserRole, id);
    };
    m_scelti->clear();
    m_disponibili->clear();
    // Holds the names of all the rows, offered or not, so that a chosen topic that is now closed
    // can still be shown.
    QHash<int, QString> nomi;
    for (const Riga &riga : db().righe(m_argomenti)) {
        nomi[riga.intero(0)] = riga.testo(1);
        if ((riga.vero(2) || m_scelta.flCaricaChiusi) && !m_scelta.argomenti.contains(riga.intero(0)))
            aggiungi(m_disponibili, riga.intero(0), riga.testo(1));
    }
    // Follows the order of choice. An id that the query does not give gets no row, but stays in
    // m_scelta.
    for (const int id : std::as_const(m_scelta.argomenti)) {
        if (nomi.contains(id))
            aggiungi(m_scelti, id, nomi[id]);
    }
    for (QListWidget *lista : {m_scelti, m_disponibili})
        lista->setCurrentRow(0); // the focus alone would frame it, and Enter would take nothing
}

void FinestraScelta::sposta(QListWidget *da)
{
    const QList<QListWidgetItem *> righe = da->selectedItems();
    if (righe.isEmpty())
        return;
    // Read before mostraListe() clears the list and, with it, the current row.
    const int posto = da->currentRow();
    for (const QListWidgetItem *riga : righe) {
        // One toggle serves both directions. With 4 and 7 chosen, moving 7 removes it and leaves
        // 4, while moving 9 finds nothing to remove and gives 4, 7, 9.
        if (const int id = riga->data(Qt::UserRole).toInt(); !m_scelta.argomenti.removeOne(id))
            m_scelta.argomenti << id;
    }
    cambiata();
    mostraListe();
    // Keeps the cursor in place for the next move. If the last of five rows, row 4, has gone,
    // min(4, 3) selects row 3; an emptied list gives -1, which is no row.
    da->setCurrentRow(std::min(posto, da->count() - 1), QItemSelectionModel::ClearAndSelect);
    da->setFocus();
}

void FinestraScelta::annulla()
{
    // The data may already hold the changed topics, so confermato alone tells the caller to
    // disregard them.
    m_esito.confermato = false;
    close();
}

} // namespace

// The topics of an entry. A changed choice counts, however the window is closed, unless by Annulla or Esc.
class frmProtSelContenuti : public FinestraScelta
{
public:
    frmProtSelContenuti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    void keyPressEvent(QKeyEvent *evento) override;

private:
    QWidget *albero();
    void CaricaAlbero();
    // m_albero is made only for the layout with levels, so it tells which view to fill.
    void carica() { m_albero ? CaricaAlbero() : mostraListe(); }
    void gestisci();
    void cambiata() override;

    QTreeWidget *m_albero = nullptr;
};

// The topics of a deliberation.
class frmDelibSelContenuti : public FinestraScelta
{
public:
    frmDelibSelContenuti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // Keeps the data up to date without confirming it; that is left to the button.
    void cambiata() override { m_esito.dati = m_scelta; }
};

static const Catalogo::Voce<frmProtSelContenuti> delProtocollo(u"frmProtSelContenuti", Area::Protocollo);
static const Catalogo::Voce<frmDelibSelContenuti> delleDelibere(u"frmDelibSelContenuti", Area::Delibere);

frmProtSelContenuti::frmProtSelContenuti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraScelta(sessione, apertura, padre, u"SELECT id, descr, NOT fl_chiuso FROM prot_contenuti ORDER BY descr"_s)
{
    // With a setting of 1 the topics are still picked from the two lists; the tree comes from 2
    // upwards.
    const bool aLivelli = sessione.impostazioni(Impostazioni::ProtocolloArgomentiMultilivello) >= 2;
    disponi(this, Colonna{aLivelli ? albero() : dueListe(),
                          Pulsanti{{pulsante(u"cmdContenuti"_s, u"Ar&gomenti"_s, [this] { gestisci(); })},
                                   {uscita(u"cmdOK"_s, u"&Conferma"_s),
                                    pulsante(u"cmdAnnulla"_s, u"A&nnulla"_s, [this] { annulla(); })}}});
    carica();
    if (m_disponibili)
        m_disponibili->setFocus();
}

QWidget *frmProtSelContenuti::albero()
{
    m_albero = conNome(u"tvwContenuti"_s, new QTreeWidget);
    m_albero->setHeaderHidden(true);
    m_albero->setMinimumSize(480, 320);
    // A click anywhere on a row ticks it; on the box itself the view has done so between press and release.
    auto premuta = std::make_shared<Qt::CheckState>();
    quando(m_albero, &QTreeWidget::itemPressed,
           [premuta](QTreeWidgetItem *nodo, int) { *premuta = nodo->checkState(0); });
    // Set from the state at the press, so both cases end alike: a row that was unticked ends
    // ticked, whether or not the view has already toggled its box. The state is shared because
    // both handlers outlive this method.
    quando(m_albero, &QTreeWidget::itemClicked, [premuta](QTreeWidgetItem *nodo, int) {
        nodo->setCheckState(0, *premuta == Qt::Checked ? Qt::Unchecked : Qt::Checked);
    });
    quando(m_albero, &QTreeWidget::itemChanged, [this](QTreeWidgetItem *nodo, int) {
        const int id = nodo->data(0, Qt::UserRole).toInt();
        // Removed in either case before it is added, so that an id cannot appear twice.
        m_scelta.argomenti.removeAll(id);
        if (nodo->checkState(0) == Qt::Checked)
            m_scelta.argomenti << id;
        cambiata();
    });
    return m_albero;
}

void frmProtSelContenuti::CaricaAlbero()
{
    // Filling and ticking would send itemChanged as well, and its handler would mark the choice as
    // changed although the user has touched nothing.
    const QSignalBlocker nonEUnaScelta(m_albero);
    Protocollo::RiempiTree(db(), m_albero, m_scelta.flCaricaChiusi, true);
    for (QTreeWidgetItemIterator nodo(m_albero); *nodo; ++nodo) {
        if (m_scelta.argomenti.contains((*nodo)->data(0, Qt::UserRole).toInt()))
            (*nodo)->setCheckState(0, Qt::Checked);
    }
}

void frmProtSelContenuti::gestisci()
{
    Catalogo::apri(sessione(), u"frmProtContenuti"_s, {}, this);
    // Topics may have been deleted in the window just opened, so ids without a row are dropped.
    // This comes before the refill, which reads m_scelta.
    m_scelta.argomenti.removeIf(
        [this](int id) { return !db().esiste(u"SELECT 1 FROM prot_contenuti WHERE id = ?"_s, id); });
    cambiata();
    carica();
}

void frmProtSelContenuti::cambiata()
{
    m_esito.dati = m_scelta;
    m_esito.confermato = true;
}

void frmProtSelContenuti::keyPressEvent(QKeyEvent *evento)
{
    // Esc has to pass through annulla(), or the confirmation already given by cambiata() would
    // stand.
    evento->matches(QKeySequence::Cancel) ? annulla() : Finestra::keyPressEvent(evento);
}

frmDelibSelContenuti::frmDelibSelContenuti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraScelta(sessione, apertura, padre, u"SELECT id, descr, TRUE FROM delib_contenuti ORDER BY descr"_s)
{
    QPushButton *conferma = pulsante(u"cmdOK"_s, u"&Conferma"_s, [this] {
        m_esito.confermato = true;
        close();
    });
    disponi(this, Colonna{dueListe(),
                          Pulsanti{{}, {conferma, pulsante(u"cmdAnnulla"_s, u"A&nnulla"_s, [this] { annulla(); })}}});
    // Several topics can be moved at once here, as sposta() goes through the whole selection.
    for (QListWidget *lista : {m_scelti, m_disponibili})
        lista->setSelectionMode(QAbstractItemView::ExtendedSelection);
    // Only the display is sorted; m_scelta keeps the order of choice.
    m_scelti->setSortingEnabled(true);
    mostraListe();
    m_disponibili->setFocus();
}
