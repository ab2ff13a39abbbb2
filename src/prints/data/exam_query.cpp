/*
 * Builds the list of trainees admitted to an exam with its values written into the text, so that
 * it can be stored as a named query.
 */
#include "prints/data/exam_query.h"

#include "platform/values/format.h"
#include "prints/data/print_data.h"
#include "registers/common/status/traineeship.h"

QString Stampe::SQLPraticantiAmmessiEsame(Database &db, QDate esame, bool perNome, QDate dal)
{
    // Days are compared as ISO texts. Without a first day, dal becomes '', which no date precedes.
    const QString sql =
        u"SELECT *, '%1' AS DataEsame FROM praticante WHERE COALESCE(cd_abilitazione, 0) = 0 "
        "AND NOT fl_esito_esame AND NOT %2 AND dt_fine_pratica < '%3' AND dt_fine_pratica >= '%4' ORDER BY %5"_s.arg(
            testoData(esame), Tirocinio::sqlDivenutoIscritto(u"praticante"_s, Tirocinio::fuoriDallaB),
            esame.toString(Qt::ISODate), dal.toString(Qt::ISODate),
            perNome ? u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s : u"cd_matr"_s);
    CreaLocalQueryDef(db, sql, u"qPraticantiAmmessiEsame"_s);
    return sql;
}
