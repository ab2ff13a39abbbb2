/*
 * Builds SQL text, not values: persone is pasted in as the table's name or alias, and a null or
 * absent title becomes '', so that joining with || doesn't yield null.
 */
#include "registers/common/people/honorary_title.h"

QString sqlTitoloOnorifico(QStringView persone)
{
    return u"COALESCE((SELECT trim(titolo) FROM titolo WHERE titolo.cd_titolo = %1.cd_titolo "
           "AND titolo.cd_titolo <> 0), '')"_s.arg(persone);
}

QString sqlSalutoConTitolo(QStringView persone)
{
    return u"trim(IIF(%1.cd_sesso = 'M', 'Egr. ', 'Gent. ') || %2)"_s.arg(persone, sqlTitoloOnorifico(persone));
}

QString sqlTitoloInternoOEsterno(QStringView iscritti, QStringView esterni)
{
    return sqlTitoloOnorifico(iscritti) + u" || "_s + sqlTitoloOnorifico(esterni);
}
