#include "ui/grid.h"

namespace {

constexpr int paginaRighe = 128;
constexpr int pagineInMemoria = 64;

} // namespace

ModelloGriglia::~ModelloGriglia()
{
    svuota();
}

void ModelloGriglia::impostaColonne(std::vector<ColonnaGriglia> colonne)
{
    beginResetModel();
    m_colonne = std::move(colonne);
    endResetModel();
}

void ModelloGriglia::carica(Database &db, const QString &sql, const QVariantList &valori)
{
    static int numero = 0;
    svuota();
    beginResetModel();
    const auto fine = qScopeGuard([this] { endResetModel(); });
    m_db = &db;
    const QString tabella = u"griglia_"_s + QString::number(++numero);
    db.esegui(u"CREATE TEMP TABLE "_s + tabella + u" AS "_s + sql, valori);
    m_tabella = tabella;
    ordina();
}

void ModelloGriglia::svuota()
{
    if (m_tabella.isEmpty())
        return;
    beginResetModel();
    m_db->esegui(u"DROP TABLE temp."_s + m_tabella);
    m_tabella.clear();
    m_ordine.clear();
    m_nascoste.clear();
    m_segnate.clear();
    m_pagine.clear();
    endResetModel();
}

void ModelloGriglia::ordina()
{
    m_ordine.clear();
    if (m_tabella.isEmpty())
        return;
    QString sql = u"SELECT rowid FROM temp."_s + m_tabella;
    if (m_colonnaOrdine >= 0) {
        sql += u" ORDER BY "_s + identificatore(m_colonne[size_t(m_colonnaOrdine)].chiave) + u" COLLATE NOCASE "_s
               + (m_verso == Qt::AscendingOrder ? u"ASC"_s : u"DESC"_s) + u", rowid"_s;
    }
    for (const Riga &riga : m_db->righe(sql)) {
        if (const int chiave = riga.intero(0); !m_nascoste.contains(chiave))
            m_ordine.push_back(chiave);
    }
}

Record ModelloGriglia::record(int riga) const
{
    const int posizione = chiave(riga) - 1; // keys run from 1 without gaps
    const int pagina = posizione / paginaRighe;
    auto trovata = m_pagine.find(pagina);
    if (trovata == m_pagine.end()) {
        if (m_pagine.size() >= pagineInMemoria)
            m_pagine.clear();
        trovata = m_pagine.insert(
            pagina, m_db->tutte(u"SELECT * FROM temp."_s + m_tabella + u" WHERE rowid > ? ORDER BY rowid LIMIT ?"_s,
                                pagina * paginaRighe, paginaRighe));
    }
    return (*trovata)[size_t(posizione % paginaRighe)];
}

QString ModelloGriglia::testo(int riga, int colonna) const
{
    const ColonnaGriglia &colonnaGriglia = m_colonne[size_t(colonna)];
    return testoDi(record(riga).valore(QStringView(colonnaGriglia.chiave)), colonnaGriglia.formato);
}

void ModelloGriglia::nascondi(const QList<int> &righe)
{
    beginResetModel();
    for (const int riga : righe)
        m_nascoste << chiave(riga);
    std::erase_if(m_ordine, [this](int chiave) { return m_nascoste.contains(chiave); });
    endResetModel();
}

void ModelloGriglia::mostraTutte()
{
    beginResetModel();
    m_nascoste.clear();
    ordina();
    endResetModel();
}

void ModelloGriglia::impostaSegnabile(bool segnabile)
{
    beginResetModel();
    m_segnabile = segnabile;
    endResetModel();
}

void ModelloGriglia::segna(int riga, bool segnata)
{
    if (segnata)
        m_segnate << chiave(riga);
    else
        m_segnate.remove(chiave(riga));
    emit dataChanged(index(riga, 0), index(riga, 0), {Qt::CheckStateRole});
    emit segniCambiati();
}

void ModelloGriglia::segnaTutte(bool segnate)
{
    m_segnate = segnate ? QSet<int>(m_ordine.begin(), m_ordine.end()) : QSet<int>();
    if (!m_ordine.empty())
        emit dataChanged(index(0, 0), index(rowCount() - 1, 0), {Qt::CheckStateRole});
    emit segniCambiati();
}

QList<int> ModelloGriglia::segnate() const
{
    QList<int> righe;
    for (int riga = 0; riga < rowCount(); ++riga) {
        if (segnata(riga))
            righe << riga;
    }
    return righe;
}

int ModelloGriglia::columnCount(const QModelIndex &padre) const
{
    return padre.isValid() ? 0 : int(m_colonne.size());
}

QVariant ModelloGriglia::data(const QModelIndex &indice, int ruolo) const
{
    const ColonnaGriglia &colonna = m_colonne[size_t(indice.column())];
    switch (ruolo) {
    case Qt::DisplayRole: return testo(indice.row(), indice.column());
    case Qt::TextAlignmentRole:
        return int((aDestra(colonna.formato) ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter);
    case Qt::CheckStateRole:
        if (m_segnabile && indice.column() == 0)
            return segnata(indice.row()) ? Qt::Checked : Qt::Unchecked;
        return {};
    case Qt::BackgroundRole:
        if (m_colore) {
            if (const QColor colore = m_colore(record(indice.row())); colore.isValid())
                return colore;
        }
        return {};
    default: return {};
    }
}

bool ModelloGriglia::setData(const QModelIndex &indice, const QVariant &valore, int ruolo)
{
    if (ruolo != Qt::CheckStateRole || !m_segnabile || indice.column() != 0)
        return false;
    segna(indice.row(), valore.toInt() == Qt::Checked);
    return true;
}

QVariant ModelloGriglia::headerData(int sezione, Qt::Orientation verso, int ruolo) const
{
    if (ruolo != Qt::DisplayRole || verso != Qt::Horizontal)
        return {};
    return m_colonne[size_t(sezione)].titolo;
}

Qt::ItemFlags ModelloGriglia::flags(const QModelIndex &indice) const
{
    const Qt::ItemFlags base = Qt::ItemIsSelectable | Qt::ItemIsEnabled | Qt::ItemNeverHasChildren;
    return m_segnabile && indice.column() == 0 ? base | Qt::ItemIsUserCheckable : base;
}

void ModelloGriglia::sort(int colonna, Qt::SortOrder verso)
{
    beginResetModel();
    m_colonnaOrdine = colonna;
    m_verso = verso;
    ordina();
    endResetModel();
}

Griglia::Griglia(std::vector<ColonnaGriglia> colonne, QWidget *padre)
    : QTableView(padre), m_modello(new ModelloGriglia(this))
{
    setModel(m_modello);
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    setEditTriggers(NoEditTriggers);
    setAlternatingRowColors(true);
    setShowGrid(false);
    setWordWrap(false);
    setTabKeyNavigation(false);
    verticalHeader()->hide();
    verticalHeader()->setDefaultSectionSize(fontMetrics().height() + 8);
    verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    horizontalHeader()->setHighlightSections(false);
    horizontalHeader()->setDefaultAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    horizontalHeader()->setStretchLastSection(true);
    horizontalHeader()->setSortIndicator(-1, Qt::AscendingOrder);
    impostaColonne(std::move(colonne));

    connect(selectionModel(), &QItemSelectionModel::currentRowChanged, this, &Griglia::rigaCambiata);
    connect(this, &QTableView::doubleClicked, this, &Griglia::scelta);
}

void Griglia::impostaColonne(std::vector<ColonnaGriglia> colonne)
{
    m_modello->impostaColonne(std::move(colonne));
    const auto &poste = m_modello->colonne();
    for (int i = 0; i < int(poste.size()); ++i) {
        const ColonnaGriglia &colonna = poste[size_t(i)];
        setColumnHidden(i, colonna.nascosta);
        const int titolo = fontMetrics().horizontalAdvance(colonna.titolo) + 24;
        setColumnWidth(i, std::max(titolo, colonna.larghezza * fontMetrics().averageCharWidth() + 12));
    }
}

void Griglia::carica(Database &db, const QString &sql, const QVariantList &valori)
{
    m_modello->carica(db, sql, valori);
    vaiA(0);
}

std::optional<Record> Griglia::corrente() const
{
    return rigaCorrente() < 0 ? std::nullopt : std::optional(m_modello->record(rigaCorrente()));
}

void Griglia::vaiA(int riga)
{
    if (riga < 0 || riga >= righe())
        return;
    for (int colonna = 0; colonna < m_modello->columnCount(); ++colonna) {
        if (!isColumnHidden(colonna))
            return setCurrentIndex(m_modello->index(riga, colonna));
    }
}

bool Griglia::vaiA(QStringView chiave, const QVariant &valore)
{
    for (int riga = 0; riga < righe(); ++riga) {
        if (m_modello->record(riga).valore(chiave) == valore) {
            vaiA(riga);
            return true;
        }
    }
    return false;
}

void Griglia::copia() const
{
    QString testo;
    const auto aggiungiRiga = [&](auto cella) {
        QStringList celle;
        for (int visibile = 0; visibile < m_modello->columnCount(); ++visibile) {
            const int colonna = horizontalHeader()->logicalIndex(visibile);
            if (!isColumnHidden(colonna))
                celle << cella(colonna).simplified();
        }
        testo += celle.join(u'\t') + u'\n';
    };
    aggiungiRiga([this](int colonna) { return m_modello->colonne()[size_t(colonna)].titolo; });
    for (const QModelIndex &riga : selectionModel()->selectedRows())
        aggiungiRiga([this, &riga](int colonna) { return m_modello->testo(riga.row(), colonna); });
    QGuiApplication::clipboard()->setText(testo);
}

QSize Griglia::sizeHint() const
{
    const int larghezza = horizontalHeader()->length() + verticalScrollBar()->sizeHint().width() + 2 * frameWidth();
    return {std::clamp(larghezza, 240, 1100), 12 * verticalHeader()->defaultSectionSize()};
}

void Griglia::keyPressEvent(QKeyEvent *evento)
{
    if (evento->matches(QKeySequence::Copy))
        return copia();
    if ((evento->key() == Qt::Key_Return || evento->key() == Qt::Key_Enter) && rigaCorrente() >= 0) {
        emit scelta();
        return;
    }
    QTableView::keyPressEvent(evento);
}
