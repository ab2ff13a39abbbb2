#pragma once

class Database;

enum class TipoColonna { Testo, Memo, Intero, Reale, Euro, Logico, Data, DataOra, Contatore, Binario };

struct ColonnaSchema
{
    QString nome;
    TipoColonna tipo = TipoColonna::Testo;
    int dimensione = 0; // 0: any length
    bool obbligatoria = false;
    bool chiave = false;
    QString predefinito;
    QString descrizione;

    QString sql() const; // as it stands in CREATE TABLE
};

struct IndiceSchema
{
    QString nome;
    bool unico = false;
    QStringList colonne;
};

struct RiferimentoSchema
{
    QString colonne;
    QString tabella;
    QString colonneRiferite;
    bool aCascata = false;
};

struct TabellaSchema
{
    QString nome;
    std::vector<ColonnaSchema> colonne;
    std::vector<IndiceSchema> indici;
    std::vector<RiferimentoSchema> riferimenti;

    const ColonnaSchema *colonna(QStringView nomeColonna) const;
    // The table, then its indexes; in an attached database when one is named.
    QStringList sql(const QString &database = {}) const;
};

// A database's tables as its schema file describes them: what creates it, updates it, and knows the size of a column.
class Schema
{
public:
    static Schema leggi(const QString &percorso); // throws with file and line when the file is at fault

    const std::vector<TabellaSchema> &tabelle() const { return m_tabelle; }
    const TabellaSchema *tabella(QStringView nome) const;
    const ColonnaSchema *colonna(QStringView tabella, QStringView colonna) const;
    // The text cut to what the column takes.
    QString taglia(QStringView tabella, QStringView colonna, const QString &testo) const;

    void crea(Database &db) const;

private:
    std::vector<TabellaSchema> m_tabelle;
    QHash<QString, size_t> m_posizioni; // lower-case name
};
