#pragma once

#include "core/session.h"

#include <QLockFile>

// The workstation's own print database: a file in its temporary folder, open beside the register under the name
// "locale" for the program's whole run. Prints keep their work tables in it, and one statement joins them with the
// register. It is made anew when the register has been updated since.
class DatabaseLocale
{
public:
    DatabaseLocale(Database &db, const QString &edizione, const QString &cartella = QDir::tempPath());
    DatabaseLocale(const DatabaseLocale &) = delete;
    ~DatabaseLocale();

    // Its file: another program reads only the tables in it, not the stored queries.
    static QString percorso(Database &db);

private:
    void apri(Database &db);

    QString m_percorso;
    std::unique_ptr<QLockFile> m_blocco;
    bool m_provvisorio = false; // the usual file belongs to another program
};

namespace Stampe {

// An empty work table as the schema of the print database describes it, in place of the one of that name.
void creaTabella(const Sessione &sessione, const QString &nome);

// Stores a query, or its rows of now as a table, in place of the query or work table that had the name. A table forgets
// that texts compare without regard to case: say COLLATE NOCASE where it matters.
void CreaLocalQueryDef(Database &db, const QString &sql, const QString &nome);
void CreaLocalTabella(Database &db, const Condizione &sql, const QString &nome);
// Numbers the rows of such a table in its column ProgressivoStampa, in their order.
void rinumera(Database &db, const QString &tabella);

} // namespace Stampe
