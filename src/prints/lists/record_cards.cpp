/*
 * Opens the card layout for a member or a trainee and narrows it to one key, passed as a value; a
 * key without a record is not refused here.
 */
#include "prints/lists/record_cards.h"

#include "prints/data/report_printing.h"
#include "prints/data/study_queries.h"
#include "prints/data/trainee_row.h"
#include "registers/common/status/traineeship.h"

Report schedaIscritto(const Sessione &sessione, int cdMatr)
{
    Report report = Stampe::apriElenco(sessione, u"rstatus.rpt"_s, u"C");
    report.seleziona({u"{ragioniere.cd_matr} = ?"_s, {cdMatr}});
    return report;
}

Report schedaPraticante(const Sessione &sessione, int cdMatr)
{
    Report report = Stampe::apriElenco(sessione, u"pstatus.rpt"_s, u"P");
    report.seleziona({u"{praticante.cd_matr} = ?"_s, {cdMatr}});
    report.offri(u"InizioPratica"_s, Tirocinio::inizio(sessione.db, cdMatr));
    // Both queries are registered before the report is handed back to be run.
    Stampe::SQLPrat(sessione).registra(sessione.db);
    Stampe::SQLTitoloStudioPrat().registra(sessione.db);
    return report;
}
