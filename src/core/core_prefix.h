// Precompiled and included before every source file from this library upwards: nearly all of them need the session,
// and reading it anew took a third of the compiler's time.
#pragma once

#include "prefix.h"

#include "core/session.h"

#include <any>

// Never called, like modelliComuni.
inline void modelliDelDatabase(Database &db, const QString &sql, QMap<QString, QString> &testi)
{
    std::vector<Record> righe = db.tutte(sql);
    righe = db.tutte(sql, 1);
    righe.push_back(db.primaRiga(sql, 1).value_or(*db.primaRiga(sql, sql)));
    db.esegui(sql, db.valore(sql, 1), db.valore(sql, sql), QVariant::fromValue(Euro()), QDate(), db.esiste(sql, 1));
    testi = {{sql, sql}};
    testi.insert(sql, testi.value(sql));
}
