#pragma once

#include "core/session.h"

// How many people there are of each kind.
struct Statistica
{
    QStringList voci;
    QList<int> quanti;
    int totale = 0; // by status it also counts those whose status has no row
};

namespace Statistiche {

enum class Registro { Ravi, ElencoSpeciale, Praticanti };

Statistica perStato(Database &db, Registro registro);
// Those who have not left, by the years between their birth and this one.
Statistica perEta(Database &db, Registro registro, QDate oggi);
// These two count the registered alone.
Statistica perSesso(Database &db, Registro registro);
Statistica perAnzianita(const Sessione &sessione); // on the Ravi

} // namespace Statistiche
