#pragma once

#include "platform/database/database.h"

#include <QLockFile>

class Schema;

// What the running program has for itself beside the register:
//   locale   the work tables of its prints, in a file that it begins anew; one statement joins them with the register
//   coda     what is still to be mailed, in a file that stays for as long as it holds something
//   temp     whom the user has chosen for a print, a file or a letter. These tables hide the register's own of the same
//            names, where a computer's name told the owner: two programs can have one name
// A second program at the same desk, or a colleague's on the same server, has its own of all three.
class DatabaseLocale
{
public:
    struct Cartelle
    {
        QString stampe;
        QString posta;
        QString postaDiPrima = {}; // the file in which earlier versions kept it
    };

    DatabaseLocale(Database &db, const Schema &schema, const Cartelle &cartelle);
    DatabaseLocale(const DatabaseLocale &) = delete;
    ~DatabaseLocale();

    // What waited to be mailed was damaged, and is gone.
    bool postaPerduta() const { return m_postaPerduta; }

    // The file of the prints: another program reads only the tables in it, not the stored queries.
    static QString percorso(Database &db);
    // Mail that other programs left when they ended: each file is attached as "lasciata" for the function, which takes
    // out what it holds, and then deleted. It stays when the function returns false.
    static void raccogliPosta(Database &db, const std::function<bool()> &prendi);

private:
    void apriPosta();

    Database &m_db;
    QString m_stampe;
    QString m_posta;
    std::unique_ptr<QLockFile> m_blocco;
    bool m_postaPerduta = false;
};
