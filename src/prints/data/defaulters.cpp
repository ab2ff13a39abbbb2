/*
 * Builds the queries for people with unpaid dues, as SQL text with "?" marks together with the
 * values for them. From the inside out, the dues are summed by person and year, the payments are
 * set beside them, the differences are worked out and filtered, and the result is joined to the
 * people. One query lists the single years, the other adds them up for each person. Pieces must be
 * joined in the order in which their marks stand in the text, because the values follow that
 * order.
 */
#include "prints/data/defaulters.h"

#include "prints/data/defaulters_people.h"

namespace {

Condizione fino(const QString &colonna, QDate giorno)
{
    // An invalid date means no limit. With a valid one the day itself is included, and rows with a
    // Null date fall out.
    return giorno.isValid() ? Condizione{u" AND "_s + colonna + u" <= ?"_s, {giorno}} : Condizione{};
}

// Most years are paid in full: finding the others first spares the sums and the sorting of all.
Condizione soloAnniScoperti(const SceltaMorosi &scelta, const QString &classe)
{
    // The short cut compares whole years as they stand now, which is wrong for single channels or
    // a past day. With 100 due and 0 paid on one channel, and 50 due and 150 paid on another, the
    // year looks settled although the first channel is open.
    if (!scelta.soloMorosi || scelta.perVersamento || scelta.situazione.isValid())
        return {};
    // This only narrows the search; righe still applies the exact test. The "+" before cd_ann_comp
    // keeps SQLite from choosing an index for the range of years. Without a last year, 9999 leaves
    // the range open.
    return {
        u" AND (cd_matr, cd_ann_comp) IN (SELECT cd_matr, cd_ann_comp FROM quote_dovute d WHERE cd_tip_collegio = ? "
        "AND +cd_ann_comp BETWEEN ? AND ? GROUP BY 1, 2 HAVING SUM(MAX(ip_quotaEuro - ip_abbuonoEuro, 0)) > "
        "(SELECT COALESCE(SUM(ip_versatoEuro), 0) FROM quote_pagate p WHERE p.cd_tip_collegio = d.cd_tip_collegio "
        "AND p.cd_matr = d.cd_matr AND p.cd_ann_comp = d.cd_ann_comp))"_s,
        {classe, QString::number(scelta.dallAnno), QString::number(scelta.allAnno > 0 ? scelta.allAnno : 9999)}};
}

// The dues of a person and year (qQuoteDovuteRagg, SQLSommeQuoteDovute).
Condizione dovute(const SceltaMorosi &scelta, const QString &classe, QDate oggi)
{
    // For a past day a reduction counts only if it was granted by then. Otherwise the CASE gives
    // Null, which the COALESCE around it turns into 0.
    const Condizione abbuono =
        scelta.situazione.isValid()
            ? Condizione{u"CASE WHEN dt_abbuono <= ? THEN ip_abbuonoEuro END"_s, {scelta.situazione}}
            : Condizione{u"ip_abbuonoEuro"_s};
    // scaduta is 1 or 0, and 0 for a due without a date, so a product with it keeps or drops an
    // amount: 100 overdue and 50 not yet due give ImportoDovuto 150 and ImportoScaduto 100.
    Condizione quote = Condizione{u"SELECT *, ip_quotaEuro - COALESCE("_s} + abbuono
                       + Condizione{u", 0) AS netto, COALESCE(dt_scadenza <= ?, 0) AS scaduta FROM quote_dovute "
                                    "WHERE cd_tip_collegio = ?"_s,
                                    {oggi, classe}}
                       + fino(u"dt_scadenza"_s, scelta.situazione) + fino(u"dt_scadenza"_s, scelta.scadenzaEntro);
    quote += soloAnniScoperti(scelta, classe);
    if (scelta.dallAnno > 0)
        quote += {u" AND cd_ann_comp >= ?"_s, {QString::number(scelta.dallAnno)}};
    if (scelta.allAnno > 0)
        quote += {u" AND cd_ann_comp <= ?"_s, {QString::number(scelta.allAnno)}};
    // Without channels the column is still there, but empty, so the layers above need not
    // distinguish. Only with channels does it join the grouping.
    const QString canale = scelta.perVersamento ? u"COALESCE(cd_tip_versamento, '')"_s : u"''"_s;
    return {u"SELECT cd_matr, cd_tip_collegio, cd_ann_comp, "_s + canale
                + u" AS canale, SUM(netto) AS ImportoDovuto, SUM(netto * scaduta) AS ImportoScaduto, "
                  "COALESCE(SUM(quota_pagataEuro), 0) AS ImportoPagato, SUM(netto * fl_m) AS MoraDovuta, "
                  "SUM(netto * fl_m * scaduta) AS MoraScaduta, COALESCE(SUM(quota_pagataEuro * fl_m), 0) AS MoraPagata "
                  "FROM ("_s
                + quote.testo + u") GROUP BY cd_matr, cd_ann_comp"_s
                + (scelta.perVersamento ? u", canale"_s : QString()),
            quote.valori};
}

// What was paid in the year of a row "d" of the dues; Null without any payment (qQuotePagateRagg).
Condizione versato(const SceltaMorosi &scelta)
{
    // What is tied to a due counts under its channel.
    const QString canale = u" AND COALESCE((SELECT COALESCE(q.cd_tip_versamento, '') FROM quote_dovute q WHERE "
                           "q.progressivo = p.link_dovuto), (SELECT NULLIF(cd_tip_versamento_rif, '') FROM "
                           "tb_tip_versamento t WHERE t.cd_tip_versamento = p.cd_tip_versamento), "
                           "p.cd_tip_versamento, '') = d.canale"_s;
    // A payment tied to a due takes that due's channel, even an empty one. Otherwise the reference
    // channel of its payment type counts, then the type itself, and at last the empty text. The
    // sum is left Null here so that "nothing paid" can still be told from a payment of 0.
    return Condizione{u"(SELECT SUM(ip_versatoEuro) FROM quote_pagate p WHERE p.cd_tip_collegio = d.cd_tip_collegio "
                      "AND p.cd_matr = d.cd_matr AND p.cd_ann_comp = d.cd_ann_comp"_s
                      + (scelta.perVersamento ? canale : QString())}
           + fino(u"+p.dt_versamento"_s, scelta.situazione) + Condizione{u")"_s};
}

Condizione righe(const SceltaMorosi &scelta, const QString &classe, QDate oggi)
{
    // The SELECTs are nested because a column can use the name of another only from one level
    // further out. "WHERE 1" lets each choice add its own AND. Payments are set against overdue
    // amounts first: with 150 due, 100 of it overdue and 100 paid, soloMorosi keeps the row and
    // soloScaduti drops it.
    return Condizione{u"SELECT *, ImportoDovuto - ImportoVersato AS ImportoDaVersare, MoraDovuta - MoraPagata AS "
                      "MoraDaPagare, ImportoVersato - ImportoPagato AS DeltaPV FROM (SELECT *, COALESCE(versato, 0) "
                      "AS ImportoVersato FROM (SELECT d.*, "_s}
           + versato(scelta) + Condizione{u" AS versato FROM ("_s} + dovute(scelta, classe, oggi)
           + Condizione{u") d)) WHERE 1"_s + (scelta.soloMorosi ? u" AND ImportoDovuto > ImportoVersato"_s : QString())
                        + (scelta.soloScaduti ? u" AND ImportoScaduto > ImportoVersato"_s : QString())
                        + (scelta.senzaVersamenti ? u" AND versato IS NULL"_s : QString())};
}

// These must match column names that dovute and righe produce. Both public queries select by this
// list, and the grouped one also sums by it.
const QStringList importi{u"ImportoDovuto"_s, u"ImportoScaduto"_s, u"ImportoPagato"_s,  u"MoraDovuta"_s,
                          u"MoraScaduta"_s,   u"MoraPagata"_s,     u"ImportoVersato"_s, u"ImportoDaVersare"_s,
                          u"MoraDaPagare"_s,  u"DeltaPV"_s};

// Joins rows of amounts, "q", to their people.
Condizione conPersone(const PersoneMorose &persone, const QString &colonne, const Condizione &quote, const QString &poi)
{
    // Without an order of the people the further sort columns in poi are dropped too; poi
    // therefore begins with a comma.
    const QString ordine = persone.ordine.isEmpty() ? QString() : u" ORDER BY "_s + persone.ordine + poi;
    // The LEFT JOIN keeps amounts whose person is not found, unless the conditions on the people
    // exclude them.
    return Condizione{u"SELECT "_s + persone.colonne + u", "_s + colonne + u" FROM ("_s} + quote
           + Condizione{u") q LEFT JOIN "_s + persone.tabella + u" p ON p."_s + persone.chiave
                        + u" = q.cd_matr WHERE 1"_s}
           + persone.condizioni + Condizione{ordine};
}

} // namespace

Condizione Stampe::SQLStampaMorosi(const Sessione &sessione, const SceltaMorosi &scelta)
{
    const PersoneMorose persone = personeMorose(sessione.edizione, scelta, false);
    // The reminder state is looked up for the whole year, so with channels each row of that year
    // shows the same one.
    return conPersone(persone,
                      u"cd_tip_collegio, cd_ann_comp, "_s + sqlSollecito(u"q"_s) + u" AS stato, "_s
                          + importi.join(u", "_s)
                          + (scelta.perVersamento ? u", canale AS cd_tip_versamento"_s : QString()),
                      righe(scelta, persone.classe, sessione.dialogo.oggi()), u", q.cd_matr, cd_ann_comp"_s);
}

Condizione Stampe::SQLStampaMorosiRaggruppati(const Sessione &sessione, const SceltaMorosi &scelta)
{
    const PersoneMorose persone = personeMorose(sessione.edizione, scelta, true);
    QString somme;
    // Each sum keeps the name of its column, so the outer SELECT can use the same list.
    for (const QString &importo : importi)
        somme += u", SUM(%1) AS %1"_s.arg(importo);
    // The filters have worked on the single years before this sum. With soloMorosi, 100 open in
    // one year and 30 overpaid in another give 100 and not 70, and anno_ini and anno_fin span only
    // the years that remain.
    const Condizione perPersona =
        Condizione{u"SELECT cd_matr, cd_tip_collegio, MIN(cd_ann_comp) AS anno_ini, MAX(cd_ann_comp) AS anno_fin"_s
                   + somme + u" FROM ("_s}
        + righe(scelta, persone.classe, sessione.dialogo.oggi()) + Condizione{u") GROUP BY cd_matr"_s};
    // cd_matr is given again from the side of the dues, where it is present even if the join finds
    // no person.
    return conPersone(persone,
                      u"q.cd_matr AS cd_matr_quote, cd_tip_collegio, anno_ini, anno_fin, "_s + importi.join(u", "_s),
                      perPersona, u", q.cd_matr"_s);
}

QString Stampe::sqlSollecito(const QString &riga)
{
    // riga is the name of the outer row, which must offer cd_tip_collegio, cd_matr and
    // cd_ann_comp. The highest state among that year's dues wins.
    return u"(SELECT MAX(s.stato) FROM quote_dovute s WHERE s.cd_tip_collegio = %1.cd_tip_collegio "
           "AND s.cd_matr = %1.cd_matr AND s.cd_ann_comp = %1.cd_ann_comp)"_s.arg(riga);
}
