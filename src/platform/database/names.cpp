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

Condizione traNomi(const QString &colonna, const QString &da, const QString &a)
{
    return limite(colonna, u">="_s, da) + limite(colonna, u"<="_s, a);
}
