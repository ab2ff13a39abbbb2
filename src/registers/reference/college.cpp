/*
 * Updates with the condition 1, true for every row, unless cambiati is empty.
 */
#include "registers/reference/college.h"

#include "platform/database/database.h"

void SchedaEnte::salva(Database &db, const QVariantMap &cambiati)
{
    if (!cambiati.isEmpty())
        db.aggiorna(u"collegio_provinciale"_s, cambiati, {u"1"_s, {}});
}
