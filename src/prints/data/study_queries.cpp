#include "prints/data/study_queries.h"

using namespace Espressioni;

namespace {

const QString data = dataInTesto(u"data_titolo_studio");
const QString nomeTipo = u"CASE t.tipo_studio WHEN 'D' THEN 'Diploma' WHEN 'L' THEN 'Laurea' "
                         "WHEN 'U' THEN 'Diploma Universitario' WHEN 'S' THEN 'Specializzazione' "
                         "WHEN 'M' THEN 'Master' END"_s;

// The date is free text: often only a year.
CampiStampa comuni()
{
    return {{u"DataTitoloStudio", u"data_titolo_studio"},
            {u"DatXTitoloStudio", u"COALESCE(%1, data_titolo_studio)"_s.arg(giornoConMese(data))},
            {u"TitoloStudioVoto", u"ds_votazione"},
            {u"TitoloStudioIstit", u"ds_istituto"},
            {u"TitoloStudioCitta", u"ds_citta"},
            {u"progressivo"},
            {u"TitoloStudio", u"ds_titolo"},
            {u"LivelloIstat"},
            {u"codice_classe"},
            {u"TitoloStudioNome", u"(SELECT NomeClasse FROM tb_lauree WHERE codice = codice_classe)"}};
}

QueryStampa titolo(const QString &nome, QStringView suffisso, const QString &quale)
{
    CampiStampa campi = comuni()
                        + CampiStampa{{u"AnnoTitoloStudio", u"CASE WHEN data_titolo_studio GLOB '[12][0-9][0-9][0-9]' "
                                                            "THEN data_titolo_studio ELSE %1 END"_s.arg(anno(data))},
                                      {u"TipoStudio", u"t.tipo_studio"},
                                      {u"DescTipoStudio", nomeTipo},
                                      {u"TitoloStudioA", unite({nomeTipo, u"ds_titolo"_s}, u" in ")}};
    for (CampoStampa &campo : campi)
        campo.nome += suffisso;
    campi.prepend({u"cd_matr"});
    return {nome, campi, u"titolo_studio_rag r JOIN titolo_studio t USING (cd_titolo)"_s, u"progressivo = "_s + quale};
}

} // namespace

QueryStampa Stampe::SQLTitoloStudioProf()
{
    return titolo(u"qTitoloStudioProf"_s, {}, u"1"_s);
}

QueryStampa Stampe::SQLTitoloStudio2Prof()
{
    return titolo(u"qTitoloStudio2Prof"_s, u"2", u"2"_s);
}

QueryStampa Stampe::SQLUltimoTitoloStudioProf()
{
    return titolo(u"qUltimoTitoloStudioProf"_s, u"Ult",
                  u"(SELECT MAX(progressivo) FROM titolo_studio_rag WHERE cd_matr = r.cd_matr)"_s);
}

QueryStampa Stampe::SQLSpecializzProf()
{
    const QString sue = u" FROM titolo_studio_rag r2 JOIN titolo_studio t2 USING (cd_titolo) "
                        "WHERE r2.cd_matr = r.cd_matr AND t2.tipo_studio = 'S' ORDER BY r2.progressivo"_s;
    QueryStampa query = titolo(u"qSpecializzProf"_s, u"Specializz",
                               u"(SELECT r2.progressivo"_s + sue + u" LIMIT 1) AND t.tipo_studio = 'S'"_s);
    query.campi << CampoStampa(u"Specializzazioni", elenco(u"SELECT t2.ds_titolo AS voce"_s + sue));
    return query;
}

QueryStampa Stampe::SQLTitoloStudioPrat()
{
    return {u"qTitoloStudioPrat"_s, CampiStampa{{u"cd_matr"}, {u"TitoloStudioTipo", nomeTipo}} + comuni(),
            u"titolo_studio_prat JOIN titolo_studio t USING (cd_titolo)"_s, u"progressivo = 1"_s};
}
