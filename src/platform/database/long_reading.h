#pragma once

#include "platform/database/reading.h"

#include <QDeadlineTimer>

// For work that asks the register anew for each of thousands of rows: a query alone pays for the file's lock, which on
// the network costs more than what it reads. Here many share one, and several times a second the others may save.
class LetturaLunga
{
public:
    explicit LetturaLunga(Database &db) : m_db(db) { }
    void prosegue() // before each row
    {
        if (!m_tratto.hasExpired())
            return;
        m_insieme.reset();
        m_insieme.emplace(m_db);
        m_tratto.setRemainingTime(std::chrono::milliseconds(250));
    }

private:
    Database &m_db;
    std::optional<Lettura> m_insieme;
    QDeadlineTimer m_tratto; // has expired at first
};
