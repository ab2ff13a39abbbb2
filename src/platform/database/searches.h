#pragma once

#include "platform/database/condition.h"

// " AND it begins so"; nothing for a box that was left empty.
inline Condizione eIniziaCon(const QString &colonna, const QString &inizio)
{
    return inizio.isEmpty() ? Condizione{} : eAnche(iniziaCon(colonna, inizio));
}

// "*" stands for any text, "?" for one character.
inline Condizione conJolly(const QString &colonna, const QString &modello)
{
    return {colonna + u" LIKE ? ESCAPE '\\'"_s, {testoPerLike(modello).replace(u'*', u'%').replace(u'?', u'_')}};
}
