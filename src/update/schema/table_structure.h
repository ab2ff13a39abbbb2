#pragma once

#include "platform/database/database.h"
#include "update/schema/description.h"

namespace Aggiornamento {

// A table as the database has it. The engine changes neither a column nor a key nor a relation, so the table is changed
// here and then written anew.
struct Struttura
{
    QString nome;
    std::vector<Definizione> colonne = {};
    Indici indici = {};
    Relazioni relazioni = {}; // those that start from it

    static Struttura leggi(Database &db, const QString &tabella); // throws when there is none
    Definizione *colonna(const QString &campo); // nullptr when there is none

    void crea(Database &db) const;
    void creaIndice(Database &db, const indice &nuovo) const;
    // Keeps the rows in their order, the counter and the triggers. A column takes the values of the old one of its
    // name, or of the SQL given for it. Foreign keys must be off, else the rows that point here would be deleted.
    void riscrivi(Database &db, const std::map<QString, QString> &valori = {}) const;
};

// With the relations and the indexes that have it.
void eliminaCampo(Database &db, const QString &tabella, const QString &campo);

} // namespace Aggiornamento
