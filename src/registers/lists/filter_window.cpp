/*
 * Lets the user tick which fields of a grid are shown, filter on their values and apply, save or
 * delete named layouts. The window works on its own copy of the fields, m_campi; the tree has one
 * line per field, and choosing a line builds a row widget for each condition of that field. A row
 * reports changes through a callback, whereupon leggiFiltri rebuilds the field's conditions from
 * the rows on screen and refreshes the tree line. Conditions, ticks and layouts all end in
 * restituisci, so m_esito is up to date after each of them.
 */
#include "core/window.h"
#include "registers/lists/filter_layouts.h"
#include "ui/fields.h"
#include "ui/lists.h"

namespace {

// One condition on the chosen field: And or Or, operator, value.
class ucoFiltro : public QWidget
{
public:
    using Azione = std::function<void()>;
    ucoFiltro(const claCampo &campo, const claFiltro &filtro, const Azione &cambiato, const Azione &elimina);
    claFiltro filtro() const;

private:
    QLineEdit *casella(TipoCampo tipo) const;

    QRadioButton *m_and;
    QRadioButton *m_or;
    QComboBox *m_operatore;
    CampoLista *m_scelta = nullptr; // when only certain values exist
    QLineEdit *m_testo = nullptr;
};

ucoFiltro::ucoFiltro(const claCampo &campo, const claFiltro &filtro, const Azione &cambiato, const Azione &elimina)
    : m_and(conNome(u"optBool0"_s, new QRadioButton(u"And"_s))),
      m_or(conNome(u"optBool1"_s, new QRadioButton(u"Or"_s))),
      m_operatore(conNome(u"cmbOperatore"_s, new CampoLista))
{
    (filtro.Bool ? m_and : m_or)->setChecked(true);
    m_operatore->setAccessibleName(u"Operatore"_s);
    m_operatore->addItems(campo.operatori());
    m_operatore->setCurrentIndex(m_operatore->findText(filtro.Operatore));

    QWidget *valore = nullptr;
    // A list of values wins over the type. Without one, a Logico field gets no value editor, and
    // its condition consists of the operator and the And/Or alone.
    if (!campo.ValueList.isEmpty()) {
        valore = m_scelta = conNome(u"cmbValore"_s, new CampoLista);
        // The user sees the map's value, while its key travels as the code: filtro() returns it,
        // and a stored condition holds it.
        for (auto voce = campo.ValueList.begin(); voce != campo.ValueList.end(); ++voce)
            m_scelta->aggiungi(voce.value(), voce.key());
        m_scelta->imposta(filtro.Valore);
    } else if (campo.tipo != TipoCampo::Logico) {
        valore = m_testo = conNome(u"txtValore"_s, casella(campo.tipo));
        m_testo->setText(filtro.Valore);
    }
    auto *cancella = conNome(u"imgDel"_s, new QToolButton);
    cancella->setText(u"✕"_s);
    cancella->setToolTip(u"Elimina il filtro"_s);
    cancella->setAutoRaise(true);

    auto *riga = new QHBoxLayout(this);
    riga->setContentsMargins(0, 0, 0, 0);
    for (QWidget *pezzo :
         {static_cast<QWidget *>(m_and), static_cast<QWidget *>(m_or), static_cast<QWidget *>(m_operatore)})
        riga->addWidget(pezzo);
    // The value takes the free width; without one a stretch does, so the delete button stays at
    // the right edge.
    if (valore)
        riga->addWidget(valore, 1);
    else
        riga->addStretch(1);
    riga->addWidget(cancella);

    // Connected after the stored condition is in the widgets. Earlier, setting a value would call
    // leggiFiltri, which clears the very Filtri that scegliCampo is still looping over. Watching
    // m_and is enough: the two radio buttons exclude each other, so a change to either toggles it.
    connect(m_and, &QRadioButton::toggled, this, cambiato);
    connect(m_operatore, &QComboBox::currentIndexChanged, this, cambiato);
    if (m_scelta)
        connect(m_scelta, &QComboBox::currentIndexChanged, this, cambiato);
    if (m_testo)
        connect(m_testo, &QLineEdit::textChanged, this, cambiato);
    connect(cancella, &QToolButton::clicked, this, elimina);
}

// The constructor and filtro() use plain setText and text() whatever the type; a type without a
// case of its own gets the text field.
QLineEdit *ucoFiltro::casella(TipoCampo tipo) const
{
    switch (tipo) {
    case TipoCampo::Data: return new CampoData;
    case TipoCampo::Euro: return new CampoEuro;
    case TipoCampo::Numero: return new CampoNumero;
    default: return new CampoTesto;
    }
}

claFiltro ucoFiltro::filtro() const
{
    // At most one of the two editors exists; with neither, the value is empty.
    const QString valore = m_scelta ? m_scelta->codice().toString() : m_testo ? m_testo->text() : QString();
    return {m_operatore->currentText(), valore, m_and->isChecked()};
}

} // namespace

// Chooses the columns of a search grid, puts conditions on them, keeps named layouts. Opened with the grid's name and
// its fields; hands the fields back as the user left them.
class frmFiltro : public Finestra
{
public:
    frmFiltro(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // These are the column numbers of m_elenco, so their order must match the header labels.
    enum Sezione { Campo, Posizione, Filtri };

    bool puoChiudere() override;
    void caricaElencoCampi();
    void aggiorna(claCampo &campo, QTreeWidgetItem *voce);
    void scegliCampo();
    void aggiungiRiga(const claFiltro &filtro);
    void leggiFiltri();
    void aggiungiFiltro();
    void caricaLayout(int scelto = 0);
    void applicaLayout();
    void salvaLayout();
    void eliminaLayout();
    // Called after every change and once by the constructor, so the opener gets the fields back
    // even when the user touched nothing.
    void restituisci() { m_esito.dati = CampiGriglia{griglia(), m_campi}; }
    const QString &griglia() const { return apertura().dati.come<CampiGriglia>().griglia; }

    claCampi m_campi;
    // Points into m_campi, which must not be reallocated while a field is chosen; null until then.
    claCampo *m_scelto = nullptr;
    // The rows on screen, in the order of the conditions of m_scelto.
    std::vector<ucoFiltro *> m_righe;

    QTreeWidget *m_elenco;
    QVBoxLayout *m_condizioni;
    QLabel *m_nomeCampo;
    CampoLista *m_layout;
    QPushButton *m_elimina;
    QPushButton *m_aggiungi = pulsante(u"cmdAggiungi"_s, u"&Aggiungi Filtro"_s, [this] { aggiungiFiltro(); });
};

static const Catalogo::Voce<frmFiltro> voce(u"frmFiltro", Area::Libera);

frmFiltro::frmFiltro(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(apertura.dati.come<CampiGriglia>().campi),
      m_elenco(conNome(u"lvwCampi"_s, new QTreeWidget)),
      m_condizioni(new QVBoxLayout),
      m_nomeCampo(
          conNome(u"lblCampo"_s, new Scritta(u"Scegliere un campo dall'elenco per filtrare sui suoi valori."_s))),
      m_layout(conNome(u"cmbLayout"_s, new CampoLista)),
      m_elimina(pulsante(u"cmdElimina"_s, u"&Elimina"_s, [this] { eliminaLayout(); }))
{
    setWindowTitle(u"Filtri"_s);
    m_elenco->setHeaderLabels({u"Campo"_s, u"Pos."_s, u"Filtri"_s});
    m_elenco->setRootIsDecorated(false);
    m_elenco->setUniformRowHeights(true);
    m_elenco->setMinimumWidth(430);
    QPushButton *salva = pulsante(u"cmdSalva"_s, u"&Salva"_s, [this] { salvaLayout(); });

    auto *posizione = conNome(u"optOrdinamento0"_s, new QRadioButton(u"&posizione"_s));
    auto *alfabetico = conNome(u"optOrdinamento1"_s, new QRadioButton(u"al&fabetico"_s));
    posizione->setChecked(true);
    // One signal serves both orders: true sorts by position, false by the field's name.
    quando(posizione, &QRadioButton::toggled,
           [this](bool scelta) { m_elenco->sortItems(scelta ? Posizione : Campo, Qt::AscendingOrder); });

    m_condizioni->addWidget(m_nomeCampo);
    const Fila contenuto{
        Colonna{
            Fila{u"Ordinamento:", posizione, alfabetico, Spazio{}},
            m_elenco,
            Fila{Modulo{{u"&Layout", m_layout}}, salva, m_elimina, Spazio{}},
        },
        Gruppo{u"Filtri", Colonna{m_condizioni, Fila{m_aggiungi, Spazio{}}, Spazio{}}},
    };
    disponi(this, Colonna{contenuto, Pulsanti{{}, {uscita()}}});
    resize(1000, 560);
    m_aggiungi->setEnabled(false); // until a field is chosen

    caricaElencoCampi();
    // The layouts are everybody's: who only looks uses them as they are.
    for (QPushButton *comando : {salva, m_elimina})
        comando->setHidden(!sessione.utente.puo(Area::Libera, Modificare));
    caricaLayout();
    // Connected once the list is filled and sorted, so that loading it neither chooses a field nor
    // writes ticks back.
    quando(m_elenco, &QTreeWidget::currentItemChanged, [this] { scegliCampo(); });
    quando(m_elenco, &QTreeWidget::itemChanged, [this](QTreeWidgetItem *voce, int) {
        m_campi[voce->data(Campo, Qt::UserRole).toUInt()].flDisplay = voce->checkState(Campo) == Qt::Checked;
        restituisci();
    });
    // activated comes from the user's choice alone, so caricaLayout can refill the box and set its
    // entry without applying a layout.
    quando(m_layout, &QComboBox::activated, [this] { applicaLayout(); });
    restituisci();
}

// A date or an amount that can't be read is refused here, where it can still be put right.
bool frmFiltro::puoChiudere()
{
    // SqlSyntax runs for its checks and the text it builds is dropped. The loop takes in every
    // field, also those whose conditions aren't on screen.
    return tenta([this] {
        for (const claCampo &campo : m_campi)
            std::ignore = campo.SqlSyntax();
    });
}

void frmFiltro::caricaElencoCampi()
{
    for (size_t i = 0; i < m_campi.size(); ++i) {
        auto *voce = new QTreeWidgetItem(m_elenco);
        // The index in m_campi travels with the line, because sorting moves the lines and a row
        // number then no longer tells the field.
        voce->setData(Campo, Qt::UserRole, uint(i));
        aggiorna(m_campi[i], voce);
    }
    m_elenco->sortItems(Posizione, Qt::AscendingOrder);
    m_elenco->resizeColumnToContents(Campo);
    m_elenco->resizeColumnToContents(Posizione);
}

void frmFiltro::aggiorna(claCampo &campo, QTreeWidgetItem *voce)
{
    // Without this, a changed text would fire itemChanged while the tick is still the old one, and
    // its handler would copy that tick over the flDisplay that a layout has just set.
    const QSignalBlocker silenzio(m_elenco);
    voce->setText(Campo, campo.descrizione);
    // Padded because the tree sorts by text: 3 becomes "03" and stands before "10", where a bare
    // "3" would come after it. Two digits do for positions up to 99.
    voce->setText(Posizione, QString::number(campo.VisiblePosition).rightJustified(2, u'0'));
    voce->setText(Filtri, campo.DescrizioneFiltri());
    voce->setCheckState(Campo, campo.flDisplay ? Qt::Checked : Qt::Unchecked);
}

void frmFiltro::scegliCampo()
{
    // m_righe is emptied before the widgets are deleted, so it holds no dangling pointers.
    qDeleteAll(std::exchange(m_righe, {}));
    m_scelto = &m_campi[m_elenco->currentItem()->data(Campo, Qt::UserRole).toUInt()];
    m_aggiungi->setEnabled(true);
    m_nomeCampo->setText(m_scelto->descrizione);
    for (const claFiltro &filtro : m_scelto->Filtri)
        aggiungiRiga(filtro);
}

void frmFiltro::aggiungiRiga(const claFiltro &filtro)
{
    // The delete callback is made before the row exists, so it gets a shared place into which the
    // row's address is written once the constructor is done.
    auto posto = std::make_shared<ucoFiltro *>();
    *posto = new ucoFiltro(
        *m_scelto, filtro, [this] { leggiFiltri(); },
        [this, posto] {
            // The row leaves m_righe first, so that leggiFiltri reads the remaining ones. Its
            // deletion waits for the event loop, since the click still comes from a button inside
            // it.
            std::erase(m_righe, *posto);
            (*posto)->deleteLater();
            leggiFiltri();
        });
    m_righe.push_back(*posto);
    m_condizioni->addWidget(*posto);
}

void frmFiltro::leggiFiltri()
{
    // Rebuilt as a whole, not patched: with rows A, B and C, deleting B leaves A and C in order.
    // The current tree line belongs to m_scelto, because scegliCampo takes the field from that
    // line.
    m_scelto->Filtri.clear();
    for (const ucoFiltro *riga : m_righe)
        m_scelto->Filtri.push_back(riga->filtro());
    aggiorna(*m_scelto, m_elenco->currentItem());
    restituisci();
}

void frmFiltro::aggiungiFiltro()
{
    if (m_scelto->flNoFiltro)
        return dialogo().mostra(u"Su questo campo non è prevista l'attivazione dei filtri!"_s, Icona::Avviso);
    // aggiungiRiga only makes the widget, at the end of m_righe; leggiFiltri below puts the new
    // condition into the field, even if the user changes nothing in it.
    aggiungiRiga({});
    m_righe.back()->findChild<QComboBox *>(u"cmbOperatore"_s)->setFocus();
    leggiFiltri();
}

void frmFiltro::caricaLayout(int scelto)
{
    // The box stands on the layout just saved, or on the default 0 at the opening and after a
    // deletion.
    riempiLista(m_layout, db(), LayoutGriglia::elenco, griglia());
    m_layout->imposta(scelto);
    m_elimina->setEnabled(m_layout->scelto());
}

void frmFiltro::applicaLayout()
{
    // The layout changes m_campi in place; each tree line then finds its field again through its
    // stored index.
    LayoutGriglia::applica(db(), m_layout->codice().toInt(), m_campi);
    for (QTreeWidgetItemIterator voce(m_elenco); *voce; ++voce)
        aggiorna(m_campi[(*voce)->data(Campo, Qt::UserRole).toUInt()], *voce);
    m_elimina->setEnabled(true);
    restituisci();
}

void frmFiltro::salvaLayout()
{
    // Cancelling and entering nothing but blanks both give an empty name and end quietly. The
    // second question comes only when trova finds the name for this grid.
    const QString nome = dialogo().chiediTesto(u"Inserire la descrizione del layout"_s).value_or(QString()).trimmed();
    if (nome.isEmpty() || !dialogo().conferma(u"Confermi l'inserimento del layout?"_s))
        return;
    if (LayoutGriglia::trova(db(), griglia(), nome) != 0
        && !dialogo().confermaConNo(u"Vuoi sovrascrivere il layout esistente?"_s))
        return dialogo().mostra(u"Salvataggio annullato!"_s);
    caricaLayout(LayoutGriglia::salva(db(), griglia(), nome, m_campi));
}

void frmFiltro::eliminaLayout()
{
    if (!m_layout->scelto() || !dialogo().confermaConNo(u"Confermi l'eliminazione del layout?"_s))
        return;
    LayoutGriglia::elimina(db(), m_layout->codice().toInt());
    caricaLayout();
}
