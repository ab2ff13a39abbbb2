/*
 * Fills the local table tmp_quote_dovute_pagate with dues and payments as rows of one shape, thins
 * it out to the subjects wanted and returns the opened report. StampaEstrattiConto drives this: it
 * calls movimenti once for the dues and once for the payments, joins the two selects and lets
 * sfoltisci delete by balance. Both selects must therefore give the same columns in the same
 * order. numeroEstratto stands apart and looks up one person's number through the same
 * colonnaNumero that the range filter uses.
 */
#include "fees/collections/reports/report_sources.h"
#include "fees/common/dues.h"
#include "prints/data/print_data.h"
#include "prints/data/print_query.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/people/member.h"
#include "registers/common/people/person_class.h"

namespace Quote {

namespace {

using enum SceltaStampaQuote::Tipo;

// The column that the range of numbers is about.
QString colonnaNumero(const Edizione &edizione, Soggetti soggetti)
{
    if (soggetti == Soggetti::Praticanti)
        return edizione.praticantiPerSezione ? u"nr_sezione"_s : u"praticante.cd_matr"_s;
    if (soggetti == Soggetti::Societa
        || edizione.e({u"DORVALIS", u"MERIDANT", u"ZORVANTE", u"CARVENTI", u"GALDRONE", u"NEBROVA"}))
        return u"nr_sezione"_s;
    return soggetti == Soggetti::Elenco ? u"nr_elenco"_s : u"nr_collegio"_s;
}

// With sections, the number is nr_sezione and "Set" holds the section. Without them "Set" is NULL
// and the number is the column that the range filter in movimenti compares. The four columns keep
// their order in both cases, as a UNION matches columns by position.
QString colonneNumero(const Edizione &edizione, const Fonte &fonte, Soggetti soggetti, bool dovute)
{
    const QString colonne = u"%1 AS NumIscr, %2 AS \"Set\", %3 AS nr_sezione, %4 AS fl_iscritto_elenco"_s;
    const bool perSezione =
        soggetti == Soggetti::Praticanti
            ? edizione.praticantiPerSezione || (dovute && edizione.e({u"CARVENTI", u"GALDRONE", u"NEBROVA"}))
            : soggetti == Soggetti::Societa || edizione.conSezioni();
    if (perSezione)
        return colonne.arg(u"nr_sezione"_s, fonte.sezione, u"nr_sezione"_s, fonte.elenco);
    const QString numero = colonnaNumero(edizione, soggetti);
    return colonne.arg(numero, u"NULL"_s, iscritti(soggetti) ? u"NULL"_s : numero, fonte.elenco);
}

QString colonneLettera()
{
    using enum IndirizzoPostale::Parte;
    const SqlPosta posta(u"C"_s);
    QString colonne = u", fl_recapito AS FlRecapito, cd_sesso AS Sesso, ds_internet AS Email, ds_legalmail AS Pec, "_s
                      + sqlTitoloOnorifico(u"ragioniere") + u" AS Titolo"_s;
    // For Cap this gives CapRes, from the residence, and CapCorr, from posta, where a missing
    // value becomes a blank. One arg call takes the three pieces together, so a % inside one of
    // them isn't read as a place marker.
    for (const auto &[nome, parte] : {std::pair(u"Ind", Via), {u"Citta", Comune}, {u"Cap", Cap}, {u"Prov", Provincia}})
        colonne += u", %2 AS %1Res, COALESCE(%3, ' ') AS %1Corr"_s.arg(
            nome, posta.di(IndirizzoPostale::Residenza, parte), posta[parte]);
    return colonne;
}

bool diMorosi(const SceltaStampaQuote &scelta)
{
    return scelta.tipo == EstrattiMorosi || scelta.tipo == LettereMorosi;
}

// What a defaulter has paid ahead doesn't settle what was to be paid by that day.
Condizione nonInAnticipo(const SceltaStampaQuote &scelta)
{
    if (!diMorosi(scelta) || !scelta.al.isValid())
        return {};
    // A payment that points to no due finds no row here and so stays. With 31 December as the last
    // day, one tied to a due of 15 January is left out.
    return {u" AND NOT EXISTS (SELECT 1 FROM quote_dovute WHERE progressivo = q.link_dovuto AND dt_scadenza > ?)"_s,
            {scelta.al}};
}

Condizione movimenti(const Sessione &sessione, const SceltaStampaQuote &scelta, bool dovute)
{
    const Fonte fonte(sessione, scelta);
    const QString data = dovute ? u"q.dt_scadenza"_s : u"q.dt_versamento"_s;
    // Due less paid is the balance: 100 due with a rebate of 10 and 40 paid is 90 - 40 = 50. The
    // payment side needs no names, since a UNION takes them from its first select.
    const QString importi = dovute ? u"ip_quotaEuro - ip_abbuonoEuro AS ip_QuotaDovuta, "
                                     "ip_abbuonoEuro AS ip_QuotaAbbuonata, 0 AS ip_QuotaPagata"_s
                                   : u"0, NULL, ip_versatoEuro"_s; // an agent's fee included
    const QString colonne =
        u"cd_ann_comp, cd_tip_collegio, q.cd_matr, %1, %2 AS NumeroTesto, %3 AS CognomeNome, q.cd_tip_pagamento, "
        "q.cd_tip_versamento, Causale, %4, %5 AS DataRiferimento, "_s.arg(
            colonneNumero(sessione.edizione, fonte, scelta.soggetti, dovute), fonte.numeroTesto, fonte.nome, importi,
            data)
        + Espressioni::giorno(data) + u" AS DataVis"_s + (scelta.tipo == LettereMorosi ? colonneLettera() : QString());
    // Each part of a payment counts for its own due, and under its channel.
    const bool perQuota = scelta.almenoDueInsoluti || diMorosi(scelta);
    const QString tabella = dovute ? u"quote_dovute"_s : perQuota ? u"quote_pagate"_s : sqlVersamenti;
    // Each piece carries the values for its own ? marks, so the order of the pieces is also that
    // of the values.
    Condizione sql = Condizione{u"SELECT "_s + colonne + u" FROM "_s + tabella + u" q "_s + fonte.unione + u" WHERE "_s}
                     + fonte.dove + nelPeriodo(dovute ? data : dataVersamento(scelta), scelta)
                     + (dovute ? Condizione() : nonInAnticipo(scelta))
                     + traNumeri(colonnaNumero(sessione.edizione, scelta.soggetti), scelta.dalNumero, scelta.alNumero)
                     + traNumeri(u"nr_sezione"_s, scelta.dalNumeroSezione, scelta.alNumeroSezione);
    if (!scelta.sezione.isEmpty())
        sql += {u" AND %1 = ?"_s.arg(fonte.sezione), {scelta.sezione}};
    if (scelta.tipo == LettereMorosi)
        sql.testo += u" AND NOT "_s + sqlDeceduto();
    return sql;
}

// Leaves the subjects and years that the report is about.
void sfoltisci(Database &db, const SceltaStampaQuote &scelta)
{
    const QString tabella = u"tmp_quote_dovute_pagate"_s;
    const QString saldo = u"SUM(ip_QuotaDovuta - ip_QuotaPagata)"_s;
    // 100 due and 150 paid gives -50, which EstrattiACredito keeps; the other types keep sums
    // above 0. Estratti skips this step, so settled subjects stay.
    if (scelta.tipo != Estratti) {
        db.esegui(u"DELETE FROM %1 WHERE cd_matr IN (SELECT cd_matr FROM %1 GROUP BY 1 HAVING %2 %3 0)"_s.arg(
            tabella, saldo, scelta.tipo == EstrattiACredito ? u">="_s : u"<="_s));
        // Settled years add up to 0, so removing them leaves the subject's balance as it was.
        db.esegui(u"DELETE FROM %1 WHERE (cd_matr, cd_ann_comp) IN (SELECT cd_matr, cd_ann_comp FROM %1 "
                  "GROUP BY 1, 2 HAVING %2 = 0)"_s.arg(tabella, saldo));
    }
    if (scelta.almenoDueInsoluti) {
        // Counts the years whose C1 rows still leave something to pay: with 2021 open and 2022
        // settled the count is 1, and the subject goes with all its rows.
        db.esegui(u"DELETE FROM %1 WHERE cd_matr NOT IN (SELECT cd_matr FROM (SELECT cd_matr FROM %1 "
                  "WHERE cd_tip_versamento = 'C1' GROUP BY cd_matr, cd_ann_comp HAVING %2 > 0) "
                  "GROUP BY 1 HAVING COUNT(*) >= 2)"_s.arg(tabella, saldo));
    }
}

QString titolo(const SceltaStampaQuote &scelta)
{
    // The enum value is the index here, so this list and Soggetti must keep the same order.
    static const QStringList chi{u" ISCRITTI"_s, u" ISCRITTI - Elenco Speciale"_s, u" PRATICANTI"_s,
                                 u" SOCIETA' TRA PROFESSIONISTI"_s};
    QString testo = u"ESTRATTO CONTO"_s + chi[int(scelta.soggetti)];
    if (scelta.dal.isValid())
        testo += u" DAL "_s + testoData(scelta.dal);
    if (scelta.al.isValid())
        testo += u" AL "_s + testoData(scelta.al);
    return testo;
}

} // namespace

int numeroEstratto(const Sessione &sessione, Soggetti soggetti, int cdMatr)
{
    const TabellaPersona tabella = tabellaPersona(classe(soggetti));
    const QString sql = u"SELECT %1 FROM %2 WHERE %3 = ?"_s.arg(colonnaNumero(sessione.edizione, soggetti),
                                                                tabella.nome, tabella.chiave);
    return sessione.db.valore(sql, cdMatr).toInt();
}

Report StampaEstrattiConto(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    const bool lettere = scelta.tipo == LettereMorosi;
    // soloRiepilogo has no effect on letters, which have one layout.
    const bool riepilogo = scelta.soloRiepilogo && !lettere;
    const QString file = lettere ? u"StmEClet.rpt"_s : riepilogo ? u"StmECrie.rpt"_s : u"StmECrag.rpt"_s;
    Report report = apriStampa(sessione, file, sessione.collegio.nome,
                               titolo(scelta) + (riepilogo ? u" - RIEPILOGO"_s : QString()));
    // UNION ALL keeps equal rows, so two payments of the same amount on the same day both count.
    // The dues go first because their select names the amount columns.
    Stampe::CreaLocalTabella(sessione.db,
                             movimenti(sessione, scelta, true) + Condizione{u" UNION ALL "_s}
                                 + movimenti(sessione, scelta, false),
                             u"tmp_quote_dovute_pagate"_s);
    sfoltisci(sessione.db, scelta);
    return report;
}

} // namespace Quote
