#pragma once

#include "platform/database/errors.h"
#include "platform/database/locks.h"

// The engine doesn't see a connection that does nothing, so the programs tell one another who has a database open.

// Another program has the database open, or keeps it to itself.
class DatabaseAperto : public ErroreDatabase
{
public:
    DatabaseAperto(const QString &programma, const QString &macchina)
        : ErroreDatabase(3356,
                         u"Il database è aperto dal programma %1 sulla macchina %2. Riprovare quando sarà chiuso"_s.arg(
                             programma, macchina))
    {
    }
};

// This program has the database open for as long as the object lives. Throws DatabaseAperto during a UsoEsclusivo.
class UsoCondiviso
{
public:
    explicit UsoCondiviso(Database &db);
    UsoCondiviso(const UsoCondiviso &) = delete;
    ~UsoCondiviso();

private:
    const std::shared_ptr<Blocchi> m_blocchi;
    const std::pair<QString, QString> m_nome;
};

// For update, restore and compaction: nobody has the database open, and nobody gets in while the object lives. Throws
// DatabaseAperto. The file itself is not opened: it may be damaged, and may be replaced.
class UsoEsclusivo
{
public:
    explicit UsoEsclusivo(const QString &percorso);
    UsoEsclusivo(const UsoEsclusivo &) = delete;
    ~UsoEsclusivo();

private:
    const std::unique_ptr<Blocchi> m_blocchi;
};
