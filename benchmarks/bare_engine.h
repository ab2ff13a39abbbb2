/*
 * Gives the comparisons their yardstick: a register opened and read with plain SQLite. The caller
 * owns the connection that apriNudo returns, passes it to soloMotore for each statement and closes
 * it in the end.
 */
#pragma once

#include "platform/database/condition.h"

#include <sqlite3.h>

// Like ours, without the engine's own locks between threads.
inline sqlite3 *apriNudo(const QString &registro)
{
    sqlite3 *motore = nullptr;
    if (sqlite3_open_v2(registro.toUtf8().constData(), &motore, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr)
        != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(motore));
    // A negative cache size counts KiB, so this is 64 MiB. The count makes the engine read the
    // schema now, not during the first measured statement.
    sqlite3_exec(motore, "PRAGMA cache_size = -65536; PRAGMA temp_store = MEMORY; SELECT count(*) FROM sqlite_master",
                 nullptr, nullptr, nullptr);
    return motore;
}

// The same statement in the bare engine, every value read.
inline void soloMotore(sqlite3 *motore, const Condizione &sql)
{
    sqlite3_stmt *istruzione = nullptr;
    if (sqlite3_prepare_v2(motore, sql.testo.toUtf8().constData(), -1, &istruzione, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(motore));
    for (int i = 0; i < sql.valori.size(); ++i) {
        // The bytes live for one turn of the loop only, so the engine must copy them. Its
        // parameters count from 1, the list from 0.
        const QByteArray valore = sql.valori[i].toString().toUtf8();
        if (sql.valori[i].typeId() == QMetaType::Int)
            sqlite3_bind_int(istruzione, i + 1, sql.valori[i].toInt());
        else
            sqlite3_bind_text(istruzione, i + 1, valore.constData(), int(valore.size()), SQLITE_TRANSIENT);
    }
    while (sqlite3_step(istruzione) == SQLITE_ROW) {
        for (int colonna = 0; colonna < sqlite3_column_count(istruzione); ++colonna)
            sqlite3_column_text(istruzione, colonna);
    }
    sqlite3_finalize(istruzione);
}
