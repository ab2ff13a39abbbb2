/*
 * Counts one day's decisions on members' applications straight into the form fields of a summary
 * document, then adds the two signatories and returns the letter.
 */
#include "letters/multiple/summary.h"

#include "letters/multiple/person_row.h"

Lettera StampeMultiple::riepilogoDelibera(const Sessione &sessione, QDate giorno)
{
    Lettera lettera(sessione, u"SM_RiepilogoStatisticoStampaMultipla.doc"_s);
    // decisa stays NULL unless the application was decided that day, so a pending release counts
    // only under NullaOsta. COALESCE keeps applications without a reason, which NOT IN would
    // otherwise discard.
    lettera.InserisciFormFieldDaSQL(
        u"SELECT ?1 AS DataDelibera, count(*) FILTER (WHERE decisa = 'IS') AS Iscritti, "
        "count(*) FILTER (WHERE decisa = 'CA' AND cd_mot_evento IN ('RI', 'RA', 'AL', 'IR')) AS Cancellati, "
        "count(*) FILTER (WHERE decisa = 'CA' AND cd_mot_evento = 'TR') AS Trasferiti, "
        "count(*) FILTER (WHERE decisa = 'CA' AND cd_mot_evento = 'DE') AS Deceduti, "
        "count(*) FILTER (WHERE cd_tipo_domanda = 'CA' AND st_istruttoria = 'DP' AND cd_mot_evento = 'TR' "
        "AND date(dt_nulla_osta) = ?1) AS NullaOsta FROM (SELECT *, CASE WHEN date(dt_istruttoria) = ?1 "
        "AND st_istruttoria IN (cd_tipo_domanda, 'NS') AND COALESCE(cd_mot_evento, '') NOT IN ('SO', 'RS') "
        "THEN cd_tipo_domanda END AS decisa FROM tb_domande_rag)"_s,
        1, giorno);
    lettera.ScriviFormField(u"Presidente"_s, NomeFirmatario(sessione, Firma::Presidente));
    lettera.ScriviFormField(u"Segretario"_s, NomeFirmatario(sessione, Firma::Segretario));
    return lettera;
}
