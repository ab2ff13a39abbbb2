#include "platform/database/reading.h"

#include "platform/database/sqlite_statement.h"

#include <QAbstractEventDispatcher>

#include <sqlite3.h>

namespace {

thread_local QVarLengthArray<sqlite3 *, 4> aperte; // the connections of this thread that are in one

// Not only into this workstation's own tables: the engine's program names the databases that it locks for writing.
bool scrivePerTutti(sqlite3 *motore, const QString &sql)
{
    if (sql.startsWith(u"SELECT"))
        return false;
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
    if (!db.maniglia() || !sqlite3_get_autocommit(db.maniglia()))
        return;
    m_motore = db.maniglia();
    eseguiSqlite(m_motore, "BEGIN");
    aperte << m_motore;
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
    if (aperte.contains(motore) && scrivePerTutti(motore, sql))
        finisci(motore);
}

void Lettura::finisci(sqlite3 *motore) noexcept
{
    if (const qsizetype posto = aperte.indexOf(motore); posto >= 0) {
        aperte.remove(posto);
        sqlite3_exec(motore, "COMMIT", nullptr, nullptr, nullptr); // an error may have ended it before
    }
}
