#include "prints/data/exam_query.h"

#include "platform/values/format.h"
#include "prints/data/print_data.h"

QString Stampe::SQLPraticantiAmmessiEsame(Database &db, QDate esame, bool perNome, QDate dal)
{
    const QString sql =
        u"SELECT *, '%1' AS DataEsame FROM praticante WHERE COALESCE(cd_abilitazione, 0) = 0 "
        "AND NOT fl_esito_esame AND dt_fine_pratica < '%2' AND dt_fine_pratica >= '%3' ORDER BY %4"_s.arg(
            testoData(esame), esame.toString(Qt::ISODate), dal.toString(Qt::ISODate),
            perNome ? u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s : u"cd_matr"_s);
    CreaLocalQueryDef(db, sql, u"qPraticantiAmmessiEsame"_s);
    return sql;
}
