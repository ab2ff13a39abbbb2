#include "platform/database/reading.h"

#include "platform/database/sqlite_statement.h"

#include <QAbstractEventDispatcher>

#include <sqlite3.h>

namespace {

struct Aperta
{
    sqlite3 *motore;
    bool sospesa = false; // for a write
};
thread_local QVarLengthArray<Aperta, 4> aperte; // those of this thread

Aperta *cerca(sqlite3 *motore)
{
    const auto trovata = std::ranges::find(aperte, motore, &Aperta::motore);
    return trovata == aperte.end() ? nullptr : trovata;
}

// Not only into this workstation's own tables: the engine's program names the databases that it locks for writing.
bool scrivePerTutti(sqlite3 *motore, const QString &sql)
{
    for (IstruzioneSqlite passo(motore, u"EXPLAIN "_s + sql); passo.avanti();) {
        if (passo.testo(1) == u"Transaction" && passo.intero(3) != 0
            && !soloDiQui(sqlite3_db_name(motore, int(passo.intero(2)))))
            return true;
    }
    return false;
}

} // namespace

Lettura::Lettura(Database &db)
{
    if (!db.maniglia() || !sqlite3_get_autocommit(db.maniglia()) || cerca(db.maniglia()))
        return;
    m_motore = db.maniglia();
    eseguiSqlite(m_motore, "BEGIN");
    aperte.append({m_motore});
    if (const QAbstractEventDispatcher *eventi = QAbstractEventDispatcher::instance())
        m_attesa =
            QObject::connect(eventi, &QAbstractEventDispatcher::aboutToBlock, [motore = m_motore] { finisci(motore); });
}

Lettura::~Lettura()
{
    if (!m_motore)
        return;
    QObject::disconnect(m_attesa);
    finisci(m_motore);
}

void Lettura::cedi(sqlite3 *motore, const QString &sql)
{
    Aperta *aperta = cerca(motore);
    if (!aperta)
        return;
    if (!sql.startsWith(u"SELECT")) {
        if (scrivePerTutti(motore, sql))
            sospendi(motore);
    } else if (aperta->sospesa && sqlite3_get_autocommit(motore)) {
        eseguiSqlite(motore, "BEGIN");
        aperta->sospesa = false;
    }
}

void Lettura::sospendi(sqlite3 *motore) noexcept
{
    Aperta *aperta = cerca(motore);
    if (!aperta || std::exchange(aperta->sospesa, true) || sqlite3_get_autocommit(motore)) // an error may have ended it
        return;
    // A work table that can't be written costs this workstation a print; going on would keep the office from saving.
    if (char *errore = nullptr; sqlite3_exec(motore, "COMMIT", nullptr, nullptr, &errore) != SQLITE_OK) {
        qWarning("Le tabelle di lavoro tornano com'erano: %s", errore);
        sqlite3_free(errore);
        sqlite3_exec(motore, "ROLLBACK", nullptr, nullptr, nullptr);
    }
}

void Lettura::finisci(sqlite3 *motore) noexcept
{
    if (const Aperta *aperta = cerca(motore)) {
        sospendi(motore);
        aperte.erase(aperta);
    }
}
