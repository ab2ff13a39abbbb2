/*
 * Makes a chosen write to the SQLite database fail and notes which tables had writes committed.
 * Temporary triggers call the SQL function scrive before a row is inserted, changed or deleted; it
 * counts the row, keeps the table's name and raises the error when the countdown set by alla()
 * runs out. The commit hook moves the names of the open transaction to the lasting list, and the
 * rollback hook drops them.
 */
#include "support/engine_failure.h"

#include "platform/database/database.h"

#include <sqlite3.h>

// Triggers of this connection alone ask at each row whether to go on.
Cedimento::Cedimento(Database &db)
{
    sqlite3_create_function(db.maniglia(), "scrive", 1, SQLITE_UTF8, this, scrive, nullptr, nullptr);
    QString sql;
    for (const Record &tabella :
         db.tutte(u"SELECT name FROM main.sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite%'"_s)) {
        for (const QString &modo : {u"INSERT"_s, u"UPDATE"_s, u"DELETE"_s})
            sql += u"CREATE TEMP TRIGGER \"%2 %1\" BEFORE %2 ON main.\"%1\" BEGIN SELECT scrive('%1'); END;"_s.arg(
                tabella.testo(0), modo);
    }
    db.eseguiTutti(sql);

    const auto confermata = [](void *questo) {
        auto *cedimento = static_cast<Cedimento *>(questo);
        cedimento->m_confermate += std::exchange(cedimento->m_scritte, {});
        // Zero lets the commit go on; anything else would turn it into a rollback.
        return 0;
    };
    sqlite3_commit_hook(db.maniglia(), confermata, this);
    sqlite3_rollback_hook(
        db.maniglia(), [](void *questo) { static_cast<Cedimento *>(questo)->m_scritte.clear(); }, this);
}

void Cedimento::alla(int scrittura)
{
    m_mancano = scrittura;
    m_avvenuto = false;
}

void Cedimento::scrive(sqlite3_context *contesto, int, sqlite3_value **valori)
{
    auto *questo = static_cast<Cedimento *>(sqlite3_user_data(contesto));
    const QString tabella = QString::fromUtf8(reinterpret_cast<const char *>(sqlite3_value_text(valori[0])));
    // The log of the protocol's activities tells of attempts too.
    if (tabella != u"prot_reg_att" && !questo->m_scritte.contains(tabella))
        questo->m_scritte << tabella;
    ++questo->m_scritture;
    // After alla(3) two rows pass and the third fails. The countdown then rests at 0, so later
    // rows pass again.
    if (questo->m_mancano > 0 && --questo->m_mancano == 0) {
        questo->m_avvenuto = true;
        sqlite3_result_error(contesto, "il motore cede", -1);
    }
}
