/*
 * Shows the rows of a ModelloGriglia and looks after column widths and order, the current row,
 * copying and the keys. A width is settled in steps: applicaLarghezze() sets the user's or the
 * declared one and notes it in m_poste, allarga() raises it to fit the content, and
 * leggiLarghezze() takes a width that differs from m_poste for the user's and keeps it in
 * m_larghezze. So leggiLarghezze() has to run before the columns change, and m_poste must never be
 * longer than the list of columns. In a grid with a name the widths come from the settings at the
 * first showing and go back at each hiding.
 */
#include "ui/grid.h"

#include "ui/grid_editor.h"

namespace {

// The keys of the columns as the user has ordered them; none while he has moved none.
QStringList ordineScelto(const QHeaderView &testata, const std::vector<ColonnaGriglia> &colonne)
{
    QStringList chiavi;
    bool spostate = false;
    for (int posto = 0; posto < int(colonne.size()); ++posto) {
        chiavi << colonne[size_t(testata.logicalIndex(posto))].chiave;
        spostate |= testata.logicalIndex(posto) != posto;
    }
    // An empty list makes rimettiInOrdine() go back to the declared order.
    return spostate ? chiavi : QStringList();
}

// The columns that were there before change places among themselves; a new one stands where it was declared.
void rimettiInOrdine(QHeaderView &testata, const std::vector<ColonnaGriglia> &colonne, const QStringList &ordine)
{
    // With C, A, B on the screen before and A, N, B, C declared now, the known columns sort to C,
    // A, B and fill the places of A, B and C, while N keeps place 1: C, N, A, B.
    const auto postoPrima = [&](int colonna) { return ordine.indexOf(colonne[size_t(colonna)].chiave); };
    QList<int> note;
    for (int i = 0; i < int(colonne.size()); ++i) {
        if (postoPrima(i) >= 0)
            note << i;
    }
    std::ranges::stable_sort(note, {}, postoPrima);
    // Places are filled from the left. The section for a place comes from there or from further
    // right, so those already settled don't shift.
    for (int posto = 0; posto < int(colonne.size()); ++posto)
        testata.moveSection(testata.visualIndex(postoPrima(posto) >= 0 ? note.takeFirst() : posto), posto);
}

// For a typed letter Qt would ask for every cell of the column, page after page; here it takes one query.
class ModelloConRicerca : public ModelloGriglia
{
public:
    using ModelloGriglia::ModelloGriglia;

    QModelIndexList match(const QModelIndex &da, int ruolo, const QVariant &valore, int quante,
                          Qt::MatchFlags come) const override
    {
        const ColonnaGriglia &colonna = colonne()[size_t(da.column())];
        // Only the view's own search for typed letters takes the short way. The text of a column
        // with aspetto is made cell by cell, so one query can't give it.
        if (colonna.aspetto || ruolo != Qt::DisplayRole || quante != 1 || come != (Qt::MatchStartsWith | Qt::MatchWrap))
            return ModelloGriglia::match(da, ruolo, valore, quante, come);
        const QVariantList celle = valori(colonna.chiave);
        for (qsizetype passo = 0; passo < celle.size(); ++passo) {
            // Starts at the given row and wraps: from row 3 of 5 it looks at 3, 4, 0, 1, 2.
            // Without rows the loop doesn't run, so nothing is divided by zero.
            const int riga = int((da.row() + passo) % celle.size());
            const QString testo = colonna.valori.value(celle[riga].toString(), testoDi(celle[riga], colonna.formato));
            if (testo.startsWith(valore.toString(), Qt::CaseInsensitive))
                return {index(riga, da.column())};
        }
        return {};
    }
};

} // namespace

Griglia::Griglia(std::vector<ColonnaGriglia> colonne, QWidget *padre)
    : QTableView(padre), m_modello(new ModelloConRicerca(this))
{
    // The model comes first: the selection model that is connected further down exists only after
    // this.
    setModel(m_modello);
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    setEditTriggers(EditKeyPressed | AnyKeyPressed);
    setItemDelegate(new EditoreCelle(this));
    setAlternatingRowColors(true);
    setShowGrid(false);
    setWordWrap(false);
    setTabKeyNavigation(false);
    setHorizontalScrollMode(ScrollPerPixel);
    verticalHeader()->hide();
    verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    impostaAltezza(0);
    horizontalHeader()->setHighlightSections(false);
    horizontalHeader()->setDefaultAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    horizontalHeader()->setStretchLastSection(true);
    horizontalHeader()->setSectionsMovable(true);
    // No column is sorted yet. This must precede setSortingEnabled(), which sorts at once by the
    // column that the indicator names.
    horizontalHeader()->setSortIndicator(-1, Qt::AscendingOrder);
    horizontalHeader()->setSortIndicatorClearable(true); // the third click gives the query's own order back
    setSortingEnabled(true);
    impostaColonne(std::move(colonne));

    connect(selectionModel(), &QItemSelectionModel::currentRowChanged, this, &Griglia::rigaCambiata);
    connect(this, &QTableView::doubleClicked, this, &Griglia::scelta);
    connect(this, &QTableView::clicked, this,
            [this](const QModelIndex &indice) { edit(indice, AllEditTriggers, nullptr); });
    // The last column takes the room that is left, but no less than it needs.
    connect(horizontalHeader(), &QHeaderView::sectionResized, this, [this](int colonna, int, int larghezza) {
        if (colonna < int(m_poste.size()) && ultima(colonna) && larghezza < m_poste[size_t(colonna)])
            setColumnWidth(colonna, m_poste[size_t(colonna)]);
    });
    // Rows that are hidden or come back leave the user where he was.
    connect(m_modello, &QAbstractItemModel::modelAboutToBeReset, this, [this] { m_rigaPrima = rigaCorrente(); });
    // The view has connected its own reset in setModel(), so it has already dropped the current
    // cell when this runs. If row 9 was current and 5 rows are left, row 4 becomes current;
    // without rows the index is -1 and vaiA() does nothing.
    connect(m_modello, &QAbstractItemModel::modelReset, this, [this] {
        allargaTutte();
        vaiA(std::min(m_rigaPrima, righe() - 1));
    });
}

void Griglia::impostaColonne(std::vector<ColonnaGriglia> colonne)
{
    // Widths and order are read while the header still has the old columns; the reset below renews
    // its sections.
    leggiLarghezze();
    // The reset calls allargaTutte(), which would look for columns that are gone if the old widths
    // were still here.
    m_poste.clear(); // there may be fewer columns now
    QHeaderView *testata = horizontalHeader();
    const QStringList ordine = ordineScelto(*testata, m_modello->colonne());
    // The model remembers the sorted column by its number, which may mean another column
    // afterwards.
    testata->setSortIndicator(-1, Qt::AscendingOrder);
    {
        const QSignalBlocker stesseRighe(this); // who listens may expect the rows that come with the new columns
        m_modello->impostaColonne(std::move(colonne));
    }
    const auto &nuove = m_modello->colonne();
    rimettiInOrdine(*testata, nuove, ordine);
    for (int i = 0; i < int(nuove.size()); ++i)
        setColumnHidden(i, nuove[size_t(i)].nascosta);
    // Comes after the order is restored, because the column in the last place gets its width by
    // another rule.
    applicaLarghezze();
}

// Of the largest number, since one that is cut reads like another one; of the first texts, up to a limit.
int Griglia::larghezzaContenuto(int colonna) const
{
    constexpr int righeGuardate = 100;
    constexpr int lettereAlPiu = 44;
    const ColonnaGriglia &sua = m_modello->colonne()[size_t(colonna)];
    const auto serve = [this](const QString &testo) { return fontMetrics().horizontalAdvance(testo) + 14; };
    // The model gives the largest absolute value, so a minus sign is always reckoned in: of 5 and
    // -1200, it is -1200 that has to fit.
    if (!sua.aspetto && (sua.formato == Formato::Euro || sua.formato == Formato::Numero))
        return serve(u'-' + testoDi(m_modello->massimo(sua.chiave), sua.formato));
    const int inVista = viewport()->height() / verticalHeader()->defaultSectionSize(); // aspetto may take its time
    const int guardate = std::min(righe(), sua.aspetto ? inVista : righeGuardate);
    int larghezza = guardate < righe() ? larghezzaIniziale(sua) : 0; // the others may need what was declared
    for (int riga = 0; riga < guardate; ++riga)
        larghezza = std::max(larghezza, serve(m_modello->testo(riga, colonna)));
    // With an average letter of 7 pixels the limit is 308. A column declared with 60 letters may
    // grow to 60 * 7 + 18 = 438 instead, so the limit never goes below the declared width.
    return std::min(larghezza, std::max(lettereAlPiu * fontMetrics().averageCharWidth(), larghezzaIniziale(sua)));
}

// A column that cuts what it shows, unless the user gave it its width.
void Griglia::allarga(int colonna)
{
    // Held by reference, so that the new width counts as ours. It only grows: a later list with
    // shorter texts doesn't narrow the column. A width that the user has dragged but
    // leggiLarghezze() hasn't read yet is recognised by its difference from this one.
    int &posta = m_poste[size_t(colonna)];
    if (isColumnHidden(colonna) || m_larghezze.contains(m_modello->colonne()[size_t(colonna)].chiave)
        || (columnWidth(colonna) != posta && !ultima(colonna)))
        return;
    posta = std::max(posta, larghezzaContenuto(colonna));
    if (columnWidth(colonna) < posta)
        setColumnWidth(colonna, posta);
}

void Griglia::allargaTutte()
{
    for (int colonna = 0; colonna < int(m_poste.size()); ++colonna)
        allarga(colonna);
}

void Griglia::leggiLarghezze()
{
    const auto &colonne = m_modello->colonne();
    for (int i = 0; i < int(m_poste.size()); ++i) {
        // A hidden column reads as 0 wide and the last one is stretched, so neither tells what the
        // user wants.
        if (!isColumnHidden(i) && !ultima(i) && columnWidth(i) != m_poste[size_t(i)])
            m_larghezze[colonne[size_t(i)].chiave] = columnWidth(i);
    }
}

bool Griglia::ultima(int colonna) const
{
    return horizontalHeader()->visualIndex(colonna) == m_modello->columnCount() - 1;
}

void Griglia::applicaLarghezze()
{
    // The list grows along with the loop and its size is the number of the next column. The
    // handler of sectionResized ignores columns that aren't in it yet, so it doesn't interfere
    // here.
    m_poste.clear();
    for (const ColonnaGriglia &colonna : m_modello->colonne()) {
        const int posto = int(m_poste.size());
        // The last one takes the room that there is: no list scrolls for a width that was declared, and isn't needed.
        const int iniziale = larghezzaIniziale(ultima(posto) ? ColonnaGriglia{.titolo = colonna.titolo} : colonna);
        // A width that the user gave wins over the declared one, for the last column too.
        const int larghezza = m_larghezze.value(colonna.chiave, iniziale).toInt();
        setColumnWidth(posto, larghezza);
        m_poste.push_back(larghezza);
    }
}

QString Griglia::posto() const
{
    const QString finestra = window()->objectName();
    return finestra.isEmpty() || objectName().isEmpty() ? QString() : u"Griglie/"_s + finestra + u'.' + objectName();
}

void Griglia::showEvent(QShowEvent *evento)
{
    // The names of the window and of the grid may be set after construction, so the settings are
    // read at the first showing. For a column in both maps the saved width replaces the one in
    // memory.
    if (!std::exchange(m_mostrata, true) && !posto().isEmpty()) {
        m_larghezze.insert(QSettings().value(posto()).toMap());
        applicaLarghezze();
        allargaTutte();
    }
    QTableView::showEvent(evento);
}

void Griglia::hideEvent(QHideEvent *evento)
{
    leggiLarghezze();
    // An empty map isn't written, so a grid whose widths nobody touched leaves no entry.
    if (!posto().isEmpty() && !m_larghezze.isEmpty())
        QSettings().setValue(posto(), m_larghezze);
    QTableView::hideEvent(evento);
}

int Griglia::larghezzaIniziale(const ColonnaGriglia &colonna) const
{
    const int titolo = fontMetrics().size(0, colonna.titolo).width() + 24; // of its longest line
    // A title 80 pixels wide needs 104; 10 letters of 7 pixels need 88, so the column gets 104.
    return std::max(titolo, colonna.larghezza * fontMetrics().averageCharWidth() + 18);
}

void Griglia::mostraColonna(QStringView chiave, bool mostra)
{
    const int colonna = m_modello->colonna(chiave);
    if (colonna < 0)
        return;
    setColumnHidden(colonna, !mostra);
    // A column is not measured while it is hidden, so this is done when it comes into view.
    allarga(colonna);
}

void Griglia::impostaAltezza(int minima)
{
    // Never less than a line of text, which also keeps the height above zero where
    // larghezzaContenuto() divides by it.
    verticalHeader()->setDefaultSectionSize(std::max(minima, fontMetrics().height() + 8));
}

QList<int> Griglia::colonneInVista() const
{
    QList<int> colonne;
    for (int posto = 0; posto < m_modello->columnCount(); ++posto) {
        if (const int colonna = horizontalHeader()->logicalIndex(posto); !isColumnHidden(colonna))
            colonne << colonna;
    }
    return colonne;
}

void Griglia::carica(Database &db, const QString &sql, const QVariantList &valori)
{
    m_modello->carica(db, sql, valori);
    vaiA(0);
    // With rows, vaiA(0) changes the current row and the signal follows from that. An empty list
    // has no row to go to, yet who shows the details must hear that they are gone.
    if (righe() == 0)
        emit rigaCambiata();
}

std::optional<Record> Griglia::corrente() const
{
    return rigaCorrente() < 0 ? std::nullopt : std::optional(m_modello->record(rigaCorrente()));
}

QList<int> Griglia::selezionate() const
{
    QList<int> righe;
    for (const QItemSelectionRange &tratto : selectionModel()->selection()) {
        for (int riga = tratto.top(); riga <= tratto.bottom(); ++riga)
            righe << riga;
    }
    std::ranges::sort(righe);
    // A row may lie in more than one range of the selection; it counts once.
    righe.erase(std::ranges::unique(righe).begin(), righe.end());
    return righe;
}

void Griglia::vaiA(int riga)
{
    if (riga < 0 || riga >= righe())
        return;
    // The current cell is put in a column that can be seen, because Enter opens the editor on that
    // cell.
    if (const QList<int> colonne = colonneInVista(); !colonne.isEmpty())
        setCurrentIndex(m_modello->index(riga, colonne.first()));
}

bool Griglia::vaiA(QStringView chiave, const QVariant &valore)
{
    const int riga = m_modello->cerca(chiave.toString(), valore);
    vaiA(riga);
    return riga >= 0;
}

void Griglia::copia() const
{
    const QList<int> colonne = colonneInVista();
    QString testo;
    const auto aggiungiRiga = [&](auto cella) {
        QStringList celle;
        // Tabs and line breaks inside a cell become blanks; otherwise they would split it into
        // more cells or rows.
        for (const int colonna : colonne)
            celle << cella(colonna).simplified();
        testo += celle.join(u'\t') + u'\n';
    };
    aggiungiRiga([this](int colonna) { return m_modello->colonne()[size_t(colonna)].titolo; });
    for (const int riga : selezionate())
        aggiungiRiga([this, riga](int colonna) { return m_modello->testo(riga, colonna); });
    QGuiApplication::clipboard()->setText(testo);
}

QSize Griglia::sizeHint() const
{
    // If the last column has 80 pixels for its title and was declared with 200, the missing 120
    // are added.
    int larghezza = horizontalHeader()->length() + verticalScrollBar()->sizeHint().width() + 2 * frameWidth();
    // Where there is room, the last column gets what it was declared with.
    if (const int colonna = horizontalHeader()->logicalIndex(m_modello->columnCount() - 1);
        colonna >= 0 && !isColumnHidden(colonna))
        larghezza += std::max(0, larghezzaIniziale(m_modello->colonne()[size_t(colonna)]) - columnWidth(colonna));
    return {std::clamp(larghezza, 240, 1100), 12 * verticalHeader()->defaultSectionSize()};
}

void Griglia::paintEvent(QPaintEvent *evento)
{
    QTableView::paintEvent(evento);
    if (righe() > 0 || !m_modello->letto())
        return;
    QPainter pittore(viewport());
    pittore.setPen(palette().color(QPalette::PlaceholderText));
    pittore.drawText(viewport()->rect(), Qt::AlignCenter, u"Nessun elemento trovato"_s);
}

void Griglia::keyPressEvent(QKeyEvent *evento)
{
    if (evento->matches(QKeySequence::Copy))
        return copia();
    if ((evento->key() == Qt::Key_Return || evento->key() == Qt::Key_Enter) && rigaCorrente() >= 0) {
        // Enter edits the cell if it can be changed and otherwise chooses the row. While an editor
        // is open it does neither.
        if (state() != EditingState && !edit(currentIndex(), AllEditTriggers, nullptr))
            emit scelta();
        return;
    }
    if (evento->key() == Qt::Key_Space && m_modello->segnabile() && rigaCorrente() >= 0) {
        // The current row decides for the whole selection: if it has no mark, all the selected
        // rows get one, even where some had it already.
        const bool segnata = !m_modello->segnata(rigaCorrente());
        for (const int riga : selezionate())
            m_modello->segna(riga, segnata);
        return;
    }
    QTableView::keyPressEvent(evento);
}
