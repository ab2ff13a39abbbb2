#pragma once

#include "exchange/unload/target.h"
#include "platform/database/database.h"
#include "platform/values/refusal.h"

// Writes tables of persons into a new file. The register is only read, a few hundred persons at a time, so
// that the other workstations never wait for long.
namespace Scarico {

constexpr int colonneMassime = 255;

struct Piano
{
    QString tabella;
    QList<int> chiavi; // in the order of the rows
    Origine persona; // of the columns that name no other
    Dati dati;
    QStringList avvisi = {}; // for the user: what the file lacks
    // A row for each one of the origin "persona", which all columns then share, instead of one for each key.
    bool dettaglio = false;
    int righeMassime = std::numeric_limits<int>::max(); // more are refused

    bool ha(const QString &colonna) const;
    QString nomeLibero(const QString &nome) const; // numbered when it is taken
};

// Told how many rows of how many are written; False stops the work.
using Progresso = std::function<bool(int fatte, int tutte)>;

// Returns the plan's warnings and its own; nothing when it was stopped. The old file goes only when all went well.
// Closing a workbook is a LavoroLungo of its own.
std::optional<QStringList> esegui(Database &db, Piano piano, const Destinazione &destinazione,
                                  const Progresso &progresso = {});
// The same for several tables of one file.
std::optional<QStringList> eseguiInsieme(Database &db, QList<Piano> piani, const Destinazione &destinazione,
                                         const Progresso &progresso = {});

// An error of the database as the user reads it, under the name of the procedure that met it.
Rifiuto erroreIn(QStringView procedura, const ErroreDatabase &errore, bool aCapo = false);

} // namespace Scarico
