#include "platform/database/names.h"

#include "platform/values/plain_letters.h"

static Condizione limite(const QString &colonna, const QString &segno, const QString &scritto)
{
    const QString lettere = senzaAccenti(scritto.trimmed());
    if (lettere.isEmpty())
        return {};
    return {u" AND substr(senza_accenti(%1), 1, %2) %3 ?"_s.arg(colonna, QString::number(lettere.size()), segno),
            {lettere}};
}

Condizione eNomeIniziaCon(const QString &colonna, const QString &scritto)
{
    // In capitals many write the accent as an apostrophe: NICOLO' is NICOLÒ.
    static const QRegularExpression accento(u"(?<=[AEIOU])['’]$"_s);
    const QString lettere = senzaAccenti(scritto).remove(accento);
    if (lettere.isEmpty())
        return {};
    const Condizione inizia{u"senza_accenti(%1) LIKE ? ESCAPE '\\'"_s.arg(colonna), {testoPerLike(lettere) + u'%'}};
    const QChar prima = lettere.front();
    if (prima < u'A' || prima > u'Z')
        return eAnche(inizia);
    // Most names differ in the first letter: an index, where there is one, leaves them out unread.
    return eAnche(iniziaCon(colonna, prima) + Condizione{u" OR %1 COLLATE NOCASE >= ?"_s.arg(colonna), {u"\u0080"_s}})
           + eAnche(inizia);
}

Condizione nomeContiene(const QString &colonna, const QString &scritto)
{
    return contiene(u"senza_accenti(%1)"_s.arg(colonna), senzaAccenti(scritto));
}

Condizione traNomi(const QString &colonna, const QString &da, const QString &a)
{
    return limite(colonna, u">="_s, da) + limite(colonna, u"<="_s, a);
}
