#pragma once

#include "platform/database/database.h"
#include "platform/database/schema.h"

// The code tables that have no window of their own. They come filled; an administrator adds what the office needs.
struct TabellaCodici
{
    QString nome;
    QString titolo;
    QString colonne; // "column=caption, ..."
    QString usi; // the columns of records that hold the code

    static const std::vector<TabellaCodici> &tutte(); // by caption

    std::vector<std::pair<QString, QString>> didascalie() const; // columns with their captions
    QString elenco() const; // all rows, each with its place in the column riga
};

// Changes rows of one table by their place. What the table's key holds already is refused, as is deleting a code that a
// record holds.
class RigheCodici
{
public:
    RigheCodici(Database &db, const Schema &schema, const TabellaCodici &tabella);

    const QStringList &chiave() const { return m_chiave; }
    qint64 aggiungi(QVariantMap valori); // an empty number in the key takes the next one
    void modifica(qint64 riga, const QVariantMap &cambiati);
    void elimina(qint64 riga);

private:
    Database &m_db;
    const TabellaCodici &m_tabella;
    QStringList m_chiave;
    bool m_numerata; // the key is a number alone
};
