#pragma once

#include "exchange/unload/target.h"
#include "platform/database/database.h"

// Writes one table, one row a person, into a new file. The register is only read, a few hundred persons at a time, so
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

    bool ha(const QString &colonna) const;
    QString nomeLibero(const QString &nome) const; // numbered when it is taken
};

// Told how many rows of how many are written; False stops the work.
using Progresso = std::function<bool(int fatte, int tutte)>;

// Returns the plan's warnings and its own; nothing when it was stopped. The old file goes only when all went well.
std::optional<QStringList> esegui(Database &db, Piano piano, const Destinazione &destinazione,
                                  const Progresso &progresso = {});

} // namespace Scarico
