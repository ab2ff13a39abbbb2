#pragma once

#include "platform/database/schema.h"
#include "platform/database/table_rows.h"

// The code tables that have no window of their own. They come filled; an administrator adds what the office needs.
struct TabellaCodici
{
    QString nome;
    QString titolo;
    QString colonne; // "column=caption, ..."
    QString usi; // the columns of records that hold the code
    QString usataSe; // in SQL, of a row "questa", where a single column doesn't tell

    static const std::vector<TabellaCodici> &tutte(); // by caption

    std::vector<std::pair<QString, QString>> didascalie() const; // columns with their captions
    // Who signs letters is found by the name of his office.
    void esigiRinominabile(const Record &riga, const QVariantMap &cambiati) const;
    // A key that is one number is drawn when it is left empty.
    RigheTabella righe(const Schema &schema) const;
    void elimina(Database &db, const RigheTabella &righe, const Record &riga) const; // refuses a row in use
};

// What frmTabelle takes to show one table alone.
struct SolaTabella
{
    QString nome;
};
