#pragma once

#include "exchange/trainee_unload/boxes.h"
#include "exchange/unload/columns.h"

// Each edition's table: its groups in the order of their columns.
namespace Scarico::Prat {

struct GruppoDati
{
    Casella casella;
    Dati dati;
};
using GruppiDati = QList<GruppoDati>;

GruppiDati UnloadDataPratTessavorne();
GruppiDati UnloadDataPratMeridant();
GruppiDati UnloadDataPratDorvalis();
GruppiDati UnloadDataPratLumerado();

} // namespace Scarico::Prat
