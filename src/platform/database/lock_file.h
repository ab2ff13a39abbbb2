#pragma once

#include "platform/database/database.h"

#include <QUuid>

#include <condition_variable>
#include <mutex>
#include <thread>

// The locks of one connection, kept in a small database beside the register. It stands on nothing but what the register
// itself needs, a share on which SQLite works. Locks of the operating system would be simpler, but the file server
// keeps those of a workstation whose cable was pulled for minutes.
class Blocchi
{
public:
    using Nome = std::pair<QString, QString>; // table, key; without a key the whole table

    explicit Blocchi(const QString &registro);

    // Throws when another program has the lock.
    void prendi(const Nome &nome, const Postazione &io);
    void lascia(const Nome &nome);
    // Throws when one of ours was lost: the workstation slept or was cut off, and somebody else has taken the record.
    void verifica();

private:
    void batti(std::stop_token fine);

    const QString m_io = QUuid::createUuid().toString();
    Database m_file;
    std::map<Nome, int> m_presi; // how many times over
    std::mutex m_chiusa; // over m_presi
    std::condition_variable_any m_sveglia;
    std::jthread m_cuore; // beats also while the window is busy or waits for an answer
};
