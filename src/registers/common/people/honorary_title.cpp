#include "registers/common/people/honorary_title.h"

QString sqlTitoloOnorifico(QStringView persone)
{
    return u"COALESCE((SELECT NULLIF(trim(titolo), '') FROM titolo WHERE titolo.cd_titolo = %1.cd_titolo "
           "AND titolo.cd_titolo <> 0), CASE %1.cd_sesso WHEN 'M' THEN 'Sig.' WHEN 'F' THEN 'Sig.ra' ELSE '' END)"_s
               .arg(persone);
}

QString sqlTitoloOnorifico(QStringView persone, QStringView oppure)
{
    return u"IIF(%1.cd_matr IS NULL, %3, %2)"_s.arg(persone, sqlTitoloOnorifico(persone), sqlTitoloOnorifico(oppure));
}
