#pragma once

#include "platform/database/database.h"
#include "platform/values/format.h"

class Campo;

// What a cell shows.
struct Cella
{
    QString testo;
    QColor sfondo; // an invalid colour leaves the cell as its row is
    QColor colore = {};
    QPixmap immagine = {};
};

struct ColonnaGriglia
{
    QString chiave; // the query's column; only one that aspetto fills may be missing there
    QString titolo;
    int larghezza = 0; // in average characters; 0 measures the heading
    Formato formato = Formato::Testo;
    bool nascosta = false;
    bool centrata = false;
    QMap<QString, QString> valori = {}; // the text to show for each code
    // Fills or changes the cells, one by one as they come into sight, so that it may take its time.
    std::function<void(const Record &, Cella &)> aspetto = {};
    // The user changes the cells in place: in the box that suits their format, or in one made for the row (a list,
    // say).
    bool modificabile = false;
    std::function<Campo *(const Record &)> editore = {}; // returns none where a row stays as it is
};

// The rows of a query, held in a temporary table of the connection: no lock stays on the register, and only the pages
// on the screen are in memory.
class ModelloGriglia : public QAbstractTableModel
{
    Q_OBJECT

public:
    using Colore = std::function<QColor(const Record &)>; // an invalid colour leaves the row as it is

    explicit ModelloGriglia(QObject *padre = nullptr) : QAbstractTableModel(padre) { }
    ~ModelloGriglia() override;

    // The rows stay; their order is again the query's.
    void impostaColonne(std::vector<ColonnaGriglia> colonne);
    const std::vector<ColonnaGriglia> &colonne() const { return m_colonne; }
    int colonna(QStringView chiave) const; // -1 without one
    void impostaColore(Colore colore) { m_colore = std::move(colore); }

    void carica(Database &db, const QString &sql, const QVariantList &valori);
    void svuota();
    bool letto() const { return !m_tabella.isEmpty(); } // a query has been asked, even if nothing was found
    Record record(int riga) const;
    QString testo(int riga, int colonna) const { return cella(riga, colonna).testo; }
    std::vector<Record> tutti() const; // rows out of sight too, in the query's order
    // The rows in sight, in their order: one column of the query.
    QVariantList valori(const QString &chiave) const;
    bool haValori(const QString &chiave) const; // some row has more than an empty text there
    QVariant massimo(const QString &chiave) const; // the largest number there, whatever its sign
    int cerca(const QString &chiave, const QVariant &valore) const; // the row that holds the value, -1 without one

    // Changes a value among these rows, not in the tables that they came from. The row keeps its place.
    void imposta(int riga, const QString &chiave, const QVariant &valore);

    // Rows out of sight stay in the table.
    void nascondi(const QList<int> &righe);
    bool ridotto() const { return !m_nascoste.isEmpty(); }

    // Ticks in the first column.
    void impostaSegnabile(bool segnabile);
    bool segnabile() const { return m_segnabile; }
    bool segnata(int riga) const { return m_segnate.contains(chiave(riga)); }
    void segna(int riga, bool segnata);
    void segnaTutte(bool segnate);
    QList<int> segnate() const; // visible rows, in their order

    int rowCount(const QModelIndex &padre = {}) const override { return padre.isValid() ? 0 : int(m_ordine.size()); }
    int columnCount(const QModelIndex &padre = {}) const override;
    QVariant data(const QModelIndex &indice, int ruolo) const override;
    bool setData(const QModelIndex &indice, const QVariant &valore, int ruolo) override;
    QVariant headerData(int sezione, Qt::Orientation verso, int ruolo) const override;
    Qt::ItemFlags flags(const QModelIndex &indice) const override;
    void sort(int colonna, Qt::SortOrder verso) override;

signals:
    void segniCambiati();

private:
    int chiave(int riga) const { return m_ordine[size_t(riga)]; }
    void ordina();
    void riordina(int colonna, Qt::SortOrder verso);
    QVariant dato(const QModelIndex &indice, int ruolo) const;
    Cella cella(int riga, int colonna) const;

    Database *m_db = nullptr;
    QString m_tabella;
    std::vector<ColonnaGriglia> m_colonne;
    Colore m_colore;
    std::vector<int> m_ordine; // row keys as shown
    QSet<int> m_nascoste;
    QSet<int> m_segnate;
    bool m_segnabile = false;
    int m_colonnaOrdine = -1;
    Qt::SortOrder m_verso = Qt::AscendingOrder;
    mutable QHash<int, std::vector<Record>> m_pagine; // by first row / page size
    mutable QHash<std::pair<int, int>, Cella> m_celle; // what aspetto made of them, by row key and column
};
