#include "registers/common/people/honorary_title.h"

QString sqlTitoloOnorifico(const Edizione &edizione, QStringView classe, QStringView persone)
{
    const auto perSesso = [persone](const QString &uomo) {
        const QString donna = uomo == u"Dott." ? u"Dott.ssa"_s : uomo == u"Sig." ? u"Sig.ra"_s : uomo;
        return u"CASE %1.cd_sesso WHEN 'M' THEN '%2' WHEN 'F' THEN '%3' ELSE '' END"_s.arg(persone, uomo, donna);
    };
    QString oppure = perSesso(u"Sig."_s);
    if (classe == u"C") // an applicant is no member yet
        oppure = u"IIF(%1.cd_matr > 0, %2, %3)"_s.arg(persone, perSesso(edizione.titoloBreve), oppure);
    return u"COALESCE((SELECT NULLIF(trim(titolo), '') FROM titolo WHERE titolo.cd_titolo = %1.cd_titolo "
           "AND titolo.cd_titolo <> 0), %2)"_s.arg(persone, oppure);
}

QString sqlTitoloInternoOEsterno(const Edizione &edizione, QStringView iscritti, QStringView esterni)
{
    return u"IIF(%1.cd_matr IS NULL, %3, %2)"_s.arg(iscritti, sqlTitoloOnorifico(edizione, u"C", iscritti),
                                                    sqlTitoloOnorifico(edizione, u"S", esterni));
}
