#pragma once

#include "platform/database/database.h"

// The rows of a code table, or those of one owner, with the rules for changing them. Every change is one transaction; a
// broken rule is a Rifiuto. A row is called by its place in the table, "riga", since its number may change.
struct RigheTabella
{
    QString nome;
    QVariantMap proprietario = {}; // what all these rows hold, and a new one gets: {{u"cd_matr"_s, 12}}
    QString filtro = {}; // SQL: rows that fail it are neither listed nor compared
    QString ordine = {}; // SQL; else by the number
    QString numero = {}; // the column that a new row without a value there gets the highest plus one in, at least 1
    bool senzaBuchi = false; // after a deletion the numbers are 1, 2, 3 ... again
    QStringList unici = {}; // a new row may not equal another in all these columns
    QString duplicato = u"Il dato è già presente in archivio !"_s;
    QStringList usi = {}; // "table.column" that hold a row's key, where no relation of the database says so
    QString inUso = u"Il codice è utilizzato e non può essere cancellato!"_s;
    std::function<void()> insieme = {}; // what belongs to every change, in its transaction: the web mark

    Condizione elenco() const; // all columns, and "riga"
    std::optional<Record> leggi(Database &db, qint64 riga) const; // the same

    qint64 aggiungi(Database &db, QVariantMap valori) const;
    // These two take the row as it was read, and refuse when another workstation has been there since.
    void modifica(Database &db, Record &letta, const QVariantMap &cambiati) const;
    void elimina(Database &db, const Record &letta) const;
};
