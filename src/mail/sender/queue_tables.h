#pragma once

#include "core/session.h"

namespace Spedizione {

// The tables of Coda in the program's own database, made or brought up to date when they are first needed.
void preparaCoda(const Sessione &sessione);

// What a second program at this desk had still to mail when it ended is "recent" here.
void raccogliPosta(const Sessione &sessione);

// Every row used to hold its message, and the lists set aside were all one. Takes such a table apart into lists, each
// with the message that its rows have; the lists' own table and the column "elenco" are there already.
void dividiInElenchi(Database &db, const QString &tabella);

} // namespace Spedizione
