#pragma once

#include "platform/database/database.h"

// A write whose outcome is not needed before the commit. Inside a server's transaction nobody waits for it: its error
// is thrown by the next statement that is waited for, or by the commit. Anywhere else it is esegui.
template<class... V> void eseguiSenzaAttesa(Database &db, const QString &sql, const V &...valori)
{
    if (db.percorso().isEmpty())
        db.righe(sql, valori...); // a server runs it whether it is read or not
    else
        db.esegui(sql, valori...);
}
