#pragma once

#include "platform/database/database.h"

#include <QUuid>

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

// The clocks of the workstations differ; the file server's is the same for all. It dates a file that is made there,
// beside this one. In milliseconds since 1970.
qint64 adessoSulServer(const QString &accanto);

// The locks of one connection, kept in a small database beside the register. It stands on nothing but what the register
// itself needs, a share on which SQLite works. Locks of the operating system would be simpler, but the file server
// keeps those of a workstation whose cable was pulled for minutes.
class Blocchi
{
public:
    using Nome = std::pair<QString, QString>; // table, key; without a key the whole table

    // Under this name, which no table has, stand the programs that have the register open; without a key, the one that
    // keeps the others out.
    static inline const QString programmi = u"#programmi"_s;

    explicit Blocchi(const QString &registro);

    // Throws when another program has the lock.
    void prendi(const Nome &nome, const Postazione &io);
    void lascia(const Nome &nome);
    // Throws when one of ours was lost: the workstation slept or was cut off, and somebody else has taken the record.
    void verifica();
    // How far the file server's clock is ahead of this workstation's: the last beat has seen it.
    std::chrono::milliseconds scarto() const { return std::chrono::milliseconds(m_scarto); }

private:
    struct Preso
    {
        Postazione chi;
        int volte = 1;
    };

    using Azione = std::function<void(Database &)>;
    qint64 oraDelServer();
    void leggi(const Azione &azione);
    void scrivi(const Azione &azione);
    void conIlFile(const std::function<bool(Database &)> &azione);
    void rientra(Database &file);
    void iscrivi(Database &file, const Nome &nome, const Postazione &chi, qint64 adesso) const;
    void batti(std::stop_token fine);

    const QString m_io = QUuid::createUuid().toString();
    const QString m_registro;
    const QString m_percorso;
    std::unique_ptr<Database> m_file; // kept open: on a share that alone takes dozens of round trips
    std::atomic<qint64> m_scarto = 0;
    int m_generazione = 0; // of the file in which our locks stand
    std::map<Nome, Preso> m_presi;
    std::mutex m_chiusa; // over all of it
    std::condition_variable_any m_sveglia;
    std::jthread m_cuore; // beats also while the window is busy or waits for an answer
};
