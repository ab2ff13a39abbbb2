#include "platform/database/condition.h"

QString testoPerLike(QString testo)
{
    return testo.replace(u'\\', u"\\\\"_s).replace(u'%', u"\\%"_s).replace(u'_', u"\\_"_s);
}

Condizione iniziaCon(const QString &colonna, const QString &testo)
{
    return {colonna + u" LIKE ? ESCAPE '\\'"_s, {testoPerLike(testo) + u'%'}};
}

Condizione contiene(const QString &colonna, const QString &testo)
{
    return {colonna + u" LIKE ? ESCAPE '\\'"_s, {u'%' + testoPerLike(testo) + u'%'}};
}

Condizione finisceCon(const QString &colonna, const QString &testo)
{
    return {colonna + u" LIKE ? ESCAPE '\\'"_s, {u'%' + testoPerLike(testo)}};
}

Condizione traValori(const QString &colonna, const QVariantList &valori)
{
    if (valori.isEmpty())
        return {u"0"_s, {}};
    return {colonna + u" IN (?"_s + u",?"_s.repeated(valori.size() - 1) + u')', valori};
}
