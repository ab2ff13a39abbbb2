/*
 * Works out the national council's part of the payments, by subject and year of competence, stores
 * it in a print table and opens the report over it. In the query the inner SELECT adds up payments
 * and shares, the middle one takes the part of the period, and the outer one puts the running year
 * and the others in separate columns. The text and its bound values are joined in the same order,
 * so a piece that moves must take its values along.
 */
#include "fees/collections/reports/report_sources.h"
#include "prints/data/print_data.h"
#include "registers/common/codes/code_lists.h"

namespace Quote {

namespace {

Condizione categoriaQuota(const Sessione &sessione)
{
    // The first WHEN matches nothing, as NULL equals nothing, but it keeps the CASE valid SQL when
    // there are no categories. A code that isn't listed gives NULL too.
    Condizione sql{u"CASE cd_categoria WHEN NULL THEN NULL"_s};
    for (const Elenchi::Categoria &categoria : Elenchi::categorieAnagrafiche(sessione))
        sql += {u" WHEN ? THEN ?"_s, {categoria.codice, categoria.categoriaQuota}};
    return sql + Condizione{u" END"_s};
}

// Of what was paid up to a day the national council's share comes first; the period has what that came to on its last
// day, less what it had come to before the first. Every instalment of a fee carries that share whole.
Condizione SQLStampaQuotePagateCNOG(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    const QString giorno = dataVersamento(scelta);
    // Three columns for one value of fl_m: all that was paid, what was paid before the first day,
    // and the share. A share of 100 carried by three instalments counts once, through the one with
    // pr_rata '1'.
    const auto somme = [&](const QString &mora) {
        return Condizione{
            u"COALESCE(SUM(q.ip_versatoEuro) FILTER (WHERE d.fl_m = %1), 0) AS pagato%1, "
            "COALESCE(SUM(q.ip_versatoEuro) FILTER (WHERE d.fl_m = %1 AND %2 < ?), 0) AS prima%1, "
            "(SELECT COALESCE(SUM(ip_quota_CN_Euro), 0) FROM quote_dovute s WHERE s.cd_tip_collegio = 'C' "
            "AND s.cd_matr = q.cd_matr AND s.cd_ann_comp = q.cd_ann_comp AND s.fl_m = %1 "
            "AND (s.fl_m OR COALESCE(s.max_rata, 1) <= 1 OR s.pr_rata = '1')) AS parte%1, "_s.arg(mora, giorno),
            {scelta.dal}};
    };
    const Condizione categorie =
        scelta.categorie.isEmpty() ? Condizione{} : eAnche(traValori(u"cd_categoria"_s, scelta.categorie));
    // Only the last day limits the rows. The first can't, since prima needs the earlier payments:
    // with a share of 100, 60 paid before and 120 in the period, the result is MIN(180, 100) -
    // MIN(60, 100) = 40. The HAVING at the end drops the groups with no payment from the first day
    // on.
    const Condizione fino = scelta.al.isValid() ? Condizione{u" AND %1 <= ?"_s.arg(giorno), {scelta.al}} : Condizione{};
    return Condizione{
               u"SELECT CategoriaQ, CdMatr, Nome, Anno, IIF(corrente, NULL, Quota) AS QuotaCNAP, "
               "IIF(corrente, NULL, Mora) AS MoraCNAP, IIF(corrente, Quota, NULL) AS QuotaCNAA, "
               "IIF(corrente, Mora, NULL) AS MoraCNAA FROM (SELECT *, MIN(pagato0, parte0) - MIN(prima0, parte0) "
               "AS Quota, MIN(pagato1, parte1) - MIN(prima1, parte1) AS Mora FROM (SELECT "_s}
           + somme(u"0"_s) + somme(u"1"_s) + categoriaQuota(sessione)
           + Condizione{u" AS CategoriaQ, q.cd_matr AS CdMatr, ds_cognome || ' ' || COALESCE(ds_nome, '') AS Nome, "
                        "q.cd_ann_comp AS Anno, q.cd_ann_comp = ? AS corrente "
                        "FROM quote_pagate q LEFT JOIN ragioniere r ON r.cd_matr = q.cd_matr LEFT JOIN quote_dovute d "
                        "ON d.progressivo = link_dovuto WHERE q.cd_tip_collegio = 'C'"_s,
                        {QString::number(sessione.dialogo.oggi().year())}}
           + fino + categorie
           + Condizione{
               u" GROUP BY q.cd_matr, q.cd_ann_comp HAVING COALESCE(MAX(%1), '') >= COALESCE(?, '')))"_s.arg(giorno),
               {scelta.dal}};
}

} // namespace

Report StampaPagamentiCNOG(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    const QString tabella = u"tmp_quote_cn"_s;
    Stampe::CreaLocalTabella(sessione.db, SQLStampaQuotePagateCNOG(sessione, scelta), tabella);
    esigi(sessione.db.esiste(u"SELECT 1 FROM "_s + tabella),
          u"Non sono presenti pagamenti relativi ai parametri selezionati"_s, {}, Icona::Informazione);
    QString titolo = u"RESOCONTO CONSIGLIO NAZIONALE -"_s;
    if (scelta.dal.isValid())
        titolo += u" Dal "_s + testoData(scelta.dal);
    if (scelta.al.isValid())
        titolo += u" Al "_s + testoData(scelta.al);
    Report report = apriStampa(sessione, u"StmQuotePagateCNOG.rpt"_s, titolo, u""_s);
    report.offri(u"Intestazione"_s, sessione.collegio.nome);
    // The window offers perVersamento for this report as a grouping by category, not by reason of
    // payment as in the lists.
    impostaGruppi(report, scelta);
    return report;
}

} // namespace Quote
