#pragma once

#include "core/session.h"

// The exam that qualifies for the profession, as the record of a member (class C) or a trainee (class P) holds it.
namespace Abilitazione {

inline const QString tipi = u"SELECT tipo_esame, codice_esame FROM esame WHERE codice_esame <> 0"_s;

Record leggi(Database &db, const QString &classe, int cdMatr); // refuses when the person is gone
void salva(const Sessione &sessione, const QString &classe, Record &letta, const QVariantMap &cambiati);

} // namespace Abilitazione
