/*
 * Keeps the result of a query in a temporary table and gives the view its rows as they are needed.
 * m_ordine holds the rowids in the order of the screen; marks and hidden rows are kept by rowid
 * too, so they survive sorting. A cell goes from data() through dato() and cella() to record(),
 * which reads whole pages of rows. Pages are kept by row number and finished cells by rowid and
 * column number, so what changes the order must drop the pages and what changes the columns must
 * drop the cells. ordina() rebuilds the order and drops both.
 */
#include "ui/grid_model.h"

#include "ui/late_errors.h"

namespace {

constexpr int paginaRighe = 128;
// 64 pages of 128 rows are at most 8192 records in memory.
constexpr int pagineInMemoria = 64;
constexpr int celleInMemoria = 8192;

// Shared by all the models. carica() never gives a table name twice, so a list that is read again
// can report again.
QSet<QString> giaSegnalate;

// In the middle of painting there is no place to ask or to stop: after an error the cell keeps what it has. The user
// hears of it once for each list that is read, not with each repainting.
template<class Azione> void mentreDipinge(const QString &tabella, Azione azione)
{
    try {
        azione();
    } catch (const std::exception &errore) {
        if (!giaSegnalate.contains(tabella))
            ErroriTardivi::segnala(errore);
        giaSegnalate << tabella;
    }
}

// Asks the temporary database alone: the register may be locked just now.
bool haColonna(Database &db, const QString &tabella, const QString &nome)
{
    return std::ranges::any_of(db.tutte(u"PRAGMA temp.table_info(%1)"_s.arg(tabella)), [&](const Record &colonna) {
        return colonna.testo(u"name").compare(nome, Qt::CaseInsensitive) == 0;
    });
}

} // namespace

ModelloGriglia::~ModelloGriglia()
{
    // The database passed to carica() is used once more here, so it must outlive the model.
    if (!m_tabella.isEmpty())
        m_db->scarta(m_tabella);
}

void ModelloGriglia::impostaColonne(std::vector<ColonnaGriglia> colonne)
{
    beginResetModel();
    m_colonne = std::move(colonne);
    // Cells are kept by column number, which now may mean another column. Pages hold whole rows of
    // the table and stay good.
    m_celle.clear();
    // The number of the sorted column is dropped before ordina() could use it on the new columns.
    // Rows that weren't sorted needn't be read again.
    if (std::exchange(m_colonnaOrdine, -1) >= 0)
        ordina();
    endResetModel();
}

int ModelloGriglia::colonna(QStringView chiave) const
{
    const auto trovata = std::ranges::find(m_colonne, chiave, &ColonnaGriglia::chiave);
    return trovata == m_colonne.end() ? -1 : int(trovata - m_colonne.begin());
}

void ModelloGriglia::carica(Database &db, const QString &sql, const QVariantList &valori)
{
    static int numero = 0;
    svuota();
    beginResetModel();
    // Ends the reset even when the query or the check of the columns throws; the views would
    // otherwise wait for it.
    const auto fine = qScopeGuard([this] { endResetModel(); });
    m_db = &db;
    const QString tabella = u"griglia_"_s + QString::number(++numero);
    db.esegui(u"CREATE TEMP TABLE "_s + tabella + u" AS "_s + sql, valori);
    // Noted only once the table exists: after a query that fails the model is empty and has
    // nothing to drop.
    m_tabella = tabella;
    const QStringList presenti = db.colonne(tabella);
    for (const ColonnaGriglia &colonna : m_colonne) {
        // A column with aspetto may be missing from the query, since its function can fill the
        // cell from the rest of the record.
        if (!colonna.aspetto && !presenti.contains(colonna.chiave, Qt::CaseInsensitive))
            throw std::logic_error("La griglia chiede una colonna che la query non ha: "
                                   + colonna.chiave.toStdString());
    }
    // The sorted column is still the one chosen before, so a list that is read again comes in the
    // same order.
    ordina();
}

void ModelloGriglia::svuota()
{
    if (m_tabella.isEmpty())
        return;
    beginResetModel();
    m_db->scarta(m_tabella);
    // Emptied before ordina(), which then only clears. Hidden and marked rows go as well, because
    // the rowids of the next table start again from 1.
    m_tabella.clear();
    m_nascoste.clear();
    m_segnate.clear();
    ordina();
    endResetModel();
}

void ModelloGriglia::ordina()
{
    m_ordine.clear();
    m_pagine.clear();
    m_celle.clear();
    if (m_tabella.isEmpty())
        return;
    QString sql = u"SELECT rowid FROM temp."_s + m_tabella;
    if (m_colonnaOrdine >= 0) {
        const ColonnaGriglia &colonna = m_colonne[size_t(m_colonnaOrdine)];
        const QString verso = m_verso == Qt::AscendingOrder ? u" ASC, "_s : u" DESC, "_s;
        const QString nome = identificatore(colonna.chiave);
        sql += u" ORDER BY "_s;
        // As texts 10, 2, 9 would stand in this order; as numbers they are 2, 9, 10. Values with
        // the same number are then ordered as texts, and equal ones by rowid, which ascends in
        // both directions.
        if (colonna.formato == Formato::Numero)
            sql += u"CAST("_s + nome + u" AS REAL)"_s + verso;
        sql += nome + u" COLLATE nomi"_s + verso + u"rowid"_s;
    }
    for (const Riga &riga : m_db->righe(sql)) {
        // Rows hidden by nascondi() stay out after each sorting.
        if (const int chiave = riga.intero(0); !m_nascoste.contains(chiave))
            m_ordine.push_back(chiave);
    }
}

Record ModelloGriglia::record(int riga) const
{
    // Row 300 is on page 2, which starts at row 256, in position 44. The row must exist: nothing
    // here checks it.
    const int pagina = riga / paginaRighe;
    auto trovata = m_pagine.find(pagina);
    if (trovata == m_pagine.end()) {
        // When memory is full all the pages go at once; those in use are read again when asked
        // for.
        if (m_pagine.size() >= pagineInMemoria)
            m_pagine.clear();
        QStringList posti; // not a list in one value: the function that reads it takes the register's lock
        QVariantList chiavi;
        for (int i = pagina * paginaRighe; i < std::min((pagina + 1) * paginaRighe, rowCount()); ++i) {
            posti << u"(%1,?)"_s.arg(chiavi.size());
            chiavi << chiave(i);
        }
        // Each rowid travels with its place, and the result is sorted by it, so that position in
        // the page and row on the screen agree. In SQLite, CROSS JOIN keeps the short list as the
        // outer loop: each row is found by its rowid instead of reading the whole table.
        trovata =
            m_pagine.insert(pagina, m_db->tutte(u"WITH pagina(posto, riga) AS (VALUES "_s + posti.join(u',')
                                                    + u") SELECT righe.* FROM pagina CROSS JOIN temp."_s + m_tabella
                                                    + u" AS righe ON righe.rowid = pagina.riga ORDER BY pagina.posto"_s,
                                                chiavi));
    }
    return (*trovata)[size_t(riga % paginaRighe)];
}

std::vector<Record> ModelloGriglia::tutti() const
{
    // Takes the table as it is: hidden rows are included and the order of the screen isn't
    // followed.
    return m_tabella.isEmpty() ? std::vector<Record>() : m_db->tutte(u"SELECT * FROM temp."_s + m_tabella);
}

QVariantList ModelloGriglia::valori(const QString &nome) const
{
    if (m_ordine.empty())
        return {};
    // An empty value at 0 lets a rowid serve as the index: with the order 3, 1 the result is the
    // third value and then the first.
    std::vector<QVariant> tutti{QVariant()}; // keys run from 1 without gaps
    for (const Riga &riga :
         m_db->righe(u"SELECT "_s + identificatore(nome) + u" FROM temp."_s + m_tabella + u" ORDER BY rowid"_s))
        tutti.push_back(riga.valore(0));
    QVariantList inVista;
    for (const int chiave : m_ordine)
        inVista << tutti[size_t(chiave)];
    return inVista;
}

bool ModelloGriglia::haValori(const QString &nome) const
{
    // Null and empty texts don't count as values, but a 0 does. Hidden rows are looked at too.
    return !m_tabella.isEmpty() && haColonna(*m_db, m_tabella, nome)
           && m_db->esiste(u"SELECT 1 FROM temp."_s + m_tabella + u" WHERE "_s + identificatore(nome)
                           + u" <> '' LIMIT 1"_s);
}

QVariant ModelloGriglia::massimo(const QString &nome) const
{
    if (m_tabella.isEmpty() || !haColonna(*m_db, m_tabella, nome))
        return {};
    // Of 5 and -1200 it gives 1200; the sign is left to the caller.
    return m_db->valore(u"SELECT MAX(ABS("_s + identificatore(nome) + u")) FROM temp."_s + m_tabella);
}

int ModelloGriglia::cerca(const QString &nome, const QVariant &valore) const
{
    if (m_tabella.isEmpty())
        return -1;
    // IS also finds Null when Null is asked for, which = would not.
    const QVariant chiave = m_db->valore(
        u"SELECT rowid FROM temp."_s + m_tabella + u" WHERE "_s + identificatore(nome) + u" IS ? LIMIT 1"_s, valore);
    // No match reads as 0, which is no rowid, so the answer is -1. It is also -1 if the row found
    // is hidden.
    const auto trovata = std::ranges::find(m_ordine, chiave.toInt());
    return trovata == m_ordine.end() ? -1 : int(trovata - m_ordine.begin());
}

void ModelloGriglia::imposta(int riga, const QString &nome, const QVariant &valore)
{
    // Only the temporary table changes. The row keeps its place even if the list is sorted by this
    // column.
    m_db->aggiorna(m_tabella, {{nome, valore}}, {u"rowid = ?"_s, {chiave(riga)}});
    m_pagine.remove(riga / paginaRighe);
    // All the cells of the row go, since aspetto sees the whole record and may draw another column
    // from this value.
    for (int colonna = 0; colonna < columnCount(); ++colonna)
        m_celle.remove({chiave(riga), colonna});
    emit dataChanged(index(riga, 0), index(riga, columnCount() - 1));
}

void ModelloGriglia::nascondi(const QList<int> &righe)
{
    beginResetModel();
    // The rowids are gathered before m_ordine shrinks, as the row numbers given are those of the
    // order until now. Finished cells can stay, being kept by rowid.
    for (const int riga : righe)
        m_nascoste << chiave(riga);
    std::erase_if(m_ordine, [this](int chiave) { return m_nascoste.contains(chiave); });
    m_pagine.clear();
    endResetModel();
}

void ModelloGriglia::impostaSegnabile(bool segnabile)
{
    m_segnabile = segnabile;
    // Without rows there would be no valid index to announce. The marks themselves are left as
    // they are.
    if (rowCount() > 0)
        emit dataChanged(index(0, 0), index(rowCount() - 1, 0));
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
    // Marks only the rows in view, but taking the marks away clears those of hidden rows too.
    m_segnate = segnate ? QSet<int>(m_ordine.begin(), m_ordine.end()) : QSet<int>();
    if (!m_ordine.empty())
        emit dataChanged(index(0, 0), index(rowCount() - 1, 0), {Qt::CheckStateRole});
    emit segniCambiati();
}

QList<int> ModelloGriglia::segnate() const
{
    QList<int> righe;
    // Goes through the rows in view, so a marked row that was hidden later isn't given.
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

Cella ModelloGriglia::cella(int riga, int colonna) const
{
    const ColonnaGriglia &descrizione = m_colonne[size_t(colonna)];
    const std::pair posto(chiave(riga), colonna);
    if (const auto pronta = m_celle.constFind(posto); pronta != m_celle.constEnd())
        return *pronta;
    const Record valori = record(riga);
    Cella cella;
    // The text comes from the column's list of codes if the code is there, otherwise from the
    // format. A column that the query lacks starts with an empty text for aspetto to fill.
    if (valori.contiene(descrizione.chiave)) {
        const QVariant valore = valori.valore(QStringView(descrizione.chiave));
        cella.testo = descrizione.valori.value(valore.toString(), testoDi(valore, descrizione.formato));
    }
    // Only cells with aspetto are kept, as its work may be costly; the others are quickly made
    // again from the page.
    if (!descrizione.aspetto)
        return cella;
    mentreDipinge(m_tabella, [&] { descrizione.aspetto(valori, cella); });
    if (m_celle.size() >= celleInMemoria)
        m_celle.clear();
    // Kept even if aspetto failed, with what it had filled by then, so it isn't tried again at
    // each repainting.
    m_celle.insert(posto, cella);
    return cella;
}

QVariant ModelloGriglia::data(const QModelIndex &indice, int ruolo) const
{
    QVariant risposta;
    mentreDipinge(m_tabella, [&] { risposta = dato(indice, ruolo); });
    return risposta;
}

QVariant ModelloGriglia::dato(const QModelIndex &indice, int ruolo) const
{
    const ColonnaGriglia &colonna = m_colonne[size_t(indice.column())];
    // An invalid colour is given as no value, so that the view uses its own.
    const auto seValido = [](const QColor &colore) { return colore.isValid() ? QVariant(colore) : QVariant(); };
    switch (ruolo) {
    case Qt::DisplayRole: return testo(indice.row(), indice.column());
    case Qt::TextAlignmentRole: {
        const Qt::Alignment verso = colonna.centrata           ? Qt::AlignHCenter
                                    : aDestra(colonna.formato) ? Qt::AlignRight
                                                               : Qt::AlignLeft;
        return int(verso | Qt::AlignVCenter);
    }
    case Qt::CheckStateRole:
        if (m_segnabile && indice.column() == 0)
            return segnata(indice.row()) ? Qt::Checked : Qt::Unchecked;
        return {};
    case Qt::BackgroundRole: {
        QColor sfondo = colonna.aspetto ? cella(indice.row(), indice.column()).sfondo : QColor();
        // The colour of the cell comes before the colour of the row.
        if (!sfondo.isValid() && m_colore)
            sfondo = m_colore(record(indice.row()));
        return seValido(sfondo);
    }
    case Qt::ForegroundRole:
        return colonna.aspetto ? seValido(cella(indice.row(), indice.column()).colore) : QVariant();
    case Qt::DecorationRole:
        if (colonna.aspetto) {
            if (const QPixmap immagine = cella(indice.row(), indice.column()).immagine; !immagine.isNull())
                return immagine;
        }
        return {};
    default: return {};
    }
}

bool ModelloGriglia::setData(const QModelIndex &indice, const QVariant &valore, int ruolo)
{
    // Only the mark comes in this way; values changed in an editor go through imposta().
    if (ruolo != Qt::CheckStateRole || !m_segnabile || indice.column() != 0)
        return false;
    segna(indice.row(), valore.toInt() == Qt::Checked);
    return true;
}

QVariant ModelloGriglia::headerData(int sezione, Qt::Orientation verso, int ruolo) const
{
    if (verso != Qt::Horizontal || sezione < 0 || sezione >= columnCount())
        return {};
    const ColonnaGriglia &colonna = m_colonne[size_t(sezione)];
    if (ruolo == Qt::TextAlignmentRole && (aDestra(colonna.formato) || colonna.centrata))
        return int((colonna.centrata ? Qt::AlignHCenter : Qt::AlignRight) | Qt::AlignVCenter);
    // For a column aligned to the left no alignment is given, and the header uses its default.
    return ruolo == Qt::DisplayRole ? colonna.titolo : QVariant();
}

Qt::ItemFlags ModelloGriglia::flags(const QModelIndex &indice) const
{
    if (!indice.isValid())
        return {};
    const ColonnaGriglia &colonna = m_colonne[size_t(indice.column())];
    Qt::ItemFlags ammesso = Qt::ItemIsSelectable | Qt::ItemIsEnabled | Qt::ItemNeverHasChildren;
    ammesso.setFlag(Qt::ItemIsUserCheckable, m_segnabile && indice.column() == 0);
    ammesso.setFlag(Qt::ItemIsEditable, colonna.modificabile || colonna.editore);
    return ammesso;
}

// The view calls it: after an error the rows keep their order.
void ModelloGriglia::sort(int colonna, Qt::SortOrder verso)
{
    mentreDipinge(m_tabella, [&] { riordina(colonna, verso); });
}

void ModelloGriglia::riordina(int colonna, Qt::SortOrder verso)
{
    // Columns that only aspetto fills have no order.
    if (colonna >= 0 && !m_tabella.isEmpty() && !haColonna(*m_db, m_tabella, m_colonne[size_t(colonna)].chiave))
        return;
    // The selection follows its rows.
    emit layoutAboutToBeChanged({}, VerticalSortHint);
    // The indexes that the view holds know only row numbers. Their rowids are taken now, because
    // after ordina() the same number means another row.
    const QModelIndexList prima = persistentIndexList();
    std::vector<int> chiavi;
    for (const QModelIndex &indice : prima)
        chiavi.push_back(chiave(indice.row()));
    const std::vector<int> comErano = m_ordine;
    m_colonnaOrdine = colonna;
    m_verso = verso;
    // Caught here and not left to sort(), so that layoutChanged still follows the announcement
    // above.
    mentreDipinge(m_tabella, [this] { ordina(); });
    // After an error the order is empty or cut short; the old one comes back whole.
    if (m_ordine.size() != comErano.size())
        m_ordine = comErano;
    // From rowid to new row: with the order 3, 1, 2 the row with rowid 1 is now row 1, and an
    // index that pointed to it moves there.
    QHash<int, int> righe;
    for (int riga = 0; riga < rowCount(); ++riga)
        righe.insert(chiave(riga), riga);
    QModelIndexList dopo;
    for (qsizetype i = 0; i < prima.size(); ++i)
        dopo << index(righe.value(chiavi[size_t(i)]), prima[i].column());
    changePersistentIndexList(prima, dopo);
    emit layoutChanged({}, VerticalSortHint);
}
