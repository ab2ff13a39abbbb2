// Performs a story in an office of its own.
#pragma once

#include "checks.h"

namespace Anni {

// Performs a deed and checks what must hold right after it; faults go to the office's own. Returns the refusal.
QString compi(Ufficio &ufficio, const Fatto &fatto);

// An edition and how its office works.
struct Luogo
{
    QString edizione;
    QStringList usi;
};

struct Racconto
{
    Guasti guasti; // of the deeds, and on the last day
    QStringList rifiutati;
};
Racconto racconta(const Luogo &luogo, const Storia &storia, QDate fino);

// The shortest part of a story that still shows the fault: first people are taken out, then single deeds.
Storia riduci(const Luogo &luogo, Storia storia, QDate fino, const Guasto &guasto);

} // namespace Anni
