#pragma once

#include "platform/database/condition.h"

#include <sqlite3.h>

// The same statement in the bare engine, every value read.
inline void soloMotore(sqlite3 *motore, const Condizione &sql)
{
    sqlite3_stmt *istruzione = nullptr;
    if (sqlite3_prepare_v2(motore, sql.testo.toUtf8().constData(), -1, &istruzione, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(motore));
    for (int i = 0; i < sql.valori.size(); ++i) {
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
