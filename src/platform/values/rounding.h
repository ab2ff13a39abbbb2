#pragma once

#include "platform/values/euro.h"

// Rounding where an exact half goes to the even neighbour: 2,5 gives 2 and 3,5 gives 4. Late fees, tariffs and the
// length of a traineeship are computed so; the yearly fees round half up (Euro::arrotonda).

qint64 dividiAlPari(qint64 dividendo, qint64 divisore); // exact
qint64 arrotondaAlPari(double valore);
// A percentage (of at most four decimals) of an amount, to the cent. Interest takes only some days of a year's:
// percentoAlPari(importo, 2.5, giorni, 365).
Euro percentoAlPari(Euro importo, double percento, int parti = 1, int su = 1);
