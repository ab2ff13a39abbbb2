#pragma once

#include "platform/database/database.h"
#include "platform/values/format.h"

struct ColonnaGriglia
{
    QString chiave; // the query's column
    QString titolo;
    int larghezza = 0; // in average characters; 0 measures the heading
    Formato formato = Formato::Testo;
    bool nascosta = false;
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

    void impostaColonne(std::vector<ColonnaGriglia> colonne);
    const std::vector<ColonnaGriglia> &colonne() const { return m_colonne; }
    void impostaColore(Colore colore) { m_colore = std::move(colore); }

    void carica(Database &db, const QString &sql, const QVariantList &valori);
    void svuota();
    Record record(int riga) const;
    QString testo(int riga, int colonna) const;

    // Rows out of sight stay in the table and come back with mostraTutte().
    void nascondi(const QList<int> &righe);
    void mostraTutte();

    // A column of ticks in front of the others.
    void impostaSegnabile(bool segnabile);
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
    mutable QHash<int, std::vector<Record>> m_pagine; // by first key / page size
};

// The one grid of the program.
class Griglia : public QTableView
{
    Q_OBJECT

public:
    explicit Griglia(std::vector<ColonnaGriglia> colonne = {}, QWidget *padre = nullptr);

    void impostaColonne(std::vector<ColonnaGriglia> colonne);
    template<class... V> void mostra(Database &db, const QString &sql, const V &...valori)
    {
        carica(db, sql, Parametri(valori...).valori());
    }
    ModelloGriglia *modello() const { return m_modello; }

    int righe() const { return m_modello->rowCount(); }
    int rigaCorrente() const { return currentIndex().row(); } // -1 without one
    std::optional<Record> corrente() const;
    void vaiA(int riga);
    // The row whose column holds the value becomes the current one.
    bool vaiA(QStringView chiave, const QVariant &valore);
    void copia() const; // the selected rows, with their headings, to the clipboard
    QSize sizeHint() const override; // wide enough for its columns

signals:
    void rigaCambiata();
    void scelta(); // double click or Enter on a row

protected:
    void keyPressEvent(QKeyEvent *evento) override;

private:
    void carica(Database &db, const QString &sql, const QVariantList &valori);

    ModelloGriglia *m_modello;
};
