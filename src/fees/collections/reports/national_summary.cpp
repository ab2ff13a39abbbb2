#include "fees/collections/reports/report_sources.h"
#include "prints/data/print_data.h"
#include "registers/common/codes/code_lists.h"

namespace Quote {

namespace {

Condizione categoriaQuota(const Sessione &sessione)
{
    Condizione sql{u"CASE cd_categoria WHEN NULL THEN NULL"_s};
    for (const Elenchi::Categoria &categoria : Elenchi::categorieAnagrafiche(sessione))
        sql += {u" WHEN ? THEN ?"_s, {categoria.codice, categoria.categoriaQuota}};
    return sql + Condizione{u" END"_s};
}

// What was paid belongs to the national council up to its share. Every instalment of a fee carries that share whole.
Condizione SQLStampaQuotePagateCNOG(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    const QString parte = u"MIN(COALESCE(SUM(q.ip_versatoEuro) FILTER (WHERE d.fl_m = %1), 0), (SELECT "
                          "COALESCE(SUM(ip_quota_CN_Euro), 0) FROM quote_dovute s WHERE s.cd_tip_collegio = 'C' "
                          "AND s.cd_matr = q.cd_matr AND s.cd_ann_comp = q.cd_ann_comp AND s.fl_m = %1 "
                          "AND (s.fl_m OR COALESCE(s.max_rata, 1) <= 1 OR s.pr_rata = '1')))"_s;
    const Condizione categorie =
        scelta.categorie.isEmpty() ? Condizione{} : eAnche(traValori(u"cd_categoria"_s, scelta.categorie));
    return Condizione{u"SELECT CategoriaQ, CdMatr, Nome, Anno, IIF(corrente, NULL, Quota) AS QuotaCNAP, "
                      "IIF(corrente, NULL, Mora) AS MoraCNAP, IIF(corrente, Quota, NULL) AS QuotaCNAA, "
                      "IIF(corrente, Mora, NULL) AS MoraCNAA FROM (SELECT "_s}
           + categoriaQuota(sessione)
           + Condizione{u" AS CategoriaQ, q.cd_matr AS CdMatr, ds_cognome || ' ' || COALESCE(ds_nome, '') AS Nome, "
                        "q.cd_ann_comp AS Anno, q.cd_ann_comp = ? AS corrente, %1 AS Quota, %2 AS Mora "
                        "FROM quote_pagate q LEFT JOIN ragioniere r ON r.cd_matr = q.cd_matr LEFT JOIN quote_dovute d "
                        "ON d.progressivo = link_dovuto WHERE q.cd_tip_collegio = 'C'"_s.arg(parte.arg(0),
                                                                                             parte.arg(1)),
                        {QString::number(sessione.dialogo.oggi().year())}}
           + nelPeriodo(dataVersamento(scelta), scelta) + categorie
           + Condizione{u" GROUP BY q.cd_matr, q.cd_ann_comp)"_s};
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
    impostaGruppi(report, scelta);
    return report;
}

} // namespace Quote
