// Performs a story in an office of its own.
#pragma once

#include "checks.h"

namespace Anni {

// An edition and how its office works.
struct Luogo
{
    QString edizione;
    QStringList usi;
};

struct Racconto
{
    Guasti guasti; // on the last day
    QStringList rifiutati;
    QStringList stranezze;
};
Racconto racconta(const Luogo &luogo, const Storia &storia, QDate fino);

// The shortest part of a story that still shows the fault: halves are taken out first, then single deeds.
Storia riduci(const Luogo &luogo, Storia storia, QDate fino, const Guasto &guasto);

} // namespace Anni
