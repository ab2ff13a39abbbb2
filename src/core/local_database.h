#pragma once

#include "platform/database/database.h"

#include <QLockFile>

// The workstation's own print database: a file in the user's temporary folder, open beside the register under the name
// "locale" for the program's whole run. Prints keep their work tables in it, and one statement joins them with the
// register. It is made anew when the register has been updated since, but for what is still to be mailed.
class DatabaseLocale
{
public:
    DatabaseLocale(Database &db, const QString &edizione, const QString &cartella);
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
