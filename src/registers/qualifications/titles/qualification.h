#pragma once

#include "platform/database/database.h"

// The exam that qualifies for the profession, as the record of a member (class C) or a trainee (class P) holds it. It
// is not published, so no save sets the web mark.
namespace Abilitazione {

inline const QString tipi = u"SELECT tipo_esame, codice_esame FROM esame WHERE codice_esame <> 0"_s;

Record leggi(Database &db, const QString &classe, int cdMatr); // refuses when the person is gone
void salva(Database &db, const QString &classe, Record &letta, const QVariantMap &cambiati);

} // namespace Abilitazione
