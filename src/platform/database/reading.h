#pragma once

#include "platform/database/database.h"

// Everything read in its lifetime is of one moment, and asks for the file's lock once instead of once a query. Nobody
// else can save meanwhile, so keep it short. It ends by itself before a write, and when the thread waits for the user
// or for a server; what is read after that is read as ever. Inside another one, or a transaction, it does nothing.
class Lettura
{
public:
    explicit Lettura(Database &db);
    Lettura(const Lettura &) = delete;
    ~Lettura();

    // For the database: before a statement, and before what is surely a write.
    static void cedi(sqlite3 *motore, const QString &sql);
    static void sospendi(sqlite3 *motore) noexcept;

private:
    static void finisci(sqlite3 *motore) noexcept;

    sqlite3 *m_motore = nullptr; // none when it does nothing
    QMetaObject::Connection m_attesa;
};
