#pragma once

#include "platform/database/database.h"

// A fresh database on a real PostgreSQL server, reached through ODBC, with the empty tables of a schema in data/schema.
// It stands for the servers of others: names and texts compare without regard to case, yes and no are 1 and 0, amounts
// are euros. The server starts with the first one and serves the whole test program.
class PostgresProva
{
public:
    explicit PostgresProva(const QString &schema); // "online", "national"

    const QString connessione; // for Database::odbc; it holds a user and his password
    const std::unique_ptr<Database> db;
};
