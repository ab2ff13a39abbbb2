#pragma once

#include "update/work.h"

// What the reference database ships whole. An error is logged, and the update goes on.
namespace Aggiornamento {

// Of the rows with the same code, name and province the one that ended last stays, or the one that has not ended.
void EliminaComuniDuplicati(const Lavoro &lavoro);

// Its views.
void AggiornaQuery(const Lavoro &lavoro);
// Its tables ADD_name replace the rows of the table name, INS_name add to them.
void CaricaTabelleADD(const Lavoro &lavoro);
void CaricaTabelleINS(const Lavoro &lavoro);

// Removes the register's own table of that name, never an attached one. One that is missing or can't go is no error.
void EliminaDefTabella(Database &db, const QString &tabella);

// Copies the descriptions of tables and fields from the developers' analysis database.
void Imposta(const QString &percorso, const QString &analisi, const Riepilogo &riepilogo);

} // namespace Aggiornamento
