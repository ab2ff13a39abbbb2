#pragma once

#include "platform/database/table_rows.h"

// The ID cards that were ever issued. A withdrawn one stays, marked as annulled.
namespace Tesserini {

RigheTabella tabella(const QString &classe, int cdMatr); // of one person, the newest first

// A person holds one valid card of each kind, and a number stands once in its class: both are settled inside the
// transaction. A new card without a number gets the next one. Both return the card's row.
qint64 rilascia(Database &db, const QString &classe, int cdMatr, QVariantMap valori);
qint64 modifica(Database &db, Record &letto, const QVariantMap &cambiati);

} // namespace Tesserini
