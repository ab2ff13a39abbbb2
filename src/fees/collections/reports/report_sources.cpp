/*
 * Holds what the queries of the fee reports share, and sends each kind of report to the function
 * that builds it. Fonte turns the chosen subjects into column expressions, a join and a condition,
 * for a query that calls its dues or payments q. The helpers for numbers and periods give further
 * limits that begin with AND, so they can only follow a condition.
 */
#include "fees/collections/reports/report_sources.h"

#include "prints/data/report_printing.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/registration_number.h"

namespace Quote {

namespace {

// The accounts of a year don't change when somebody passes to the other register: he belongs to the one whose run
// charged him, where one did.
const QString elencoDellAnno =
    u"COALESCE((SELECT d.id_emissione IN (SELECT id_emissione FROM quote_param WHERE fl_elenco) FROM quote_dovute d "
    "WHERE d.cd_tip_collegio = 'C' AND d.cd_matr = q.cd_matr AND d.cd_ann_comp = q.cd_ann_comp "
    "AND d.id_emissione > 0 ORDER BY d.id_emissione LIMIT 1), fl_iscritto_elenco)"_s;

} // namespace

Fonte::Fonte(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    const QString sua = classe(scelta.soggetti);
    const TabellaPersona tabella = tabellaPersona(sua);
    const bool membri = iscritti(scelta.soggetti);
    nome = sua == u"A" ? u"ds_descrizione"_s : u"ds_cognome || ' ' || COALESCE(ds_nome, '')"_s;
    numeroTesto = u"(SELECT %1 FROM %2 WHERE %3 = q.cd_matr)"_s.arg(NumeroIscrizione::espressioneTesto(sessione, sua),
                                                                    tabella.nome, tabella.chiave);
    // SET is a keyword of SQL, hence the quotes around the column.
    sezione = membri ? u"\"Set\""_s : sua == u"P" ? u"sezione"_s : u"NULL"_s;
    using enum SceltaStampaQuote::Tipo;
    // These three go by the register that charged the year, the other kinds by the one of today.
    // Somebody charged for 2022 by a run of the special register, who has passed to the other
    // since, stays in its list for 2022.
    const bool delConto = scelta.tipo == Pagamenti || scelta.tipo == Resoconto || scelta.tipo == Abbuoni;
    // Must be set before dove, which contains it. For those who aren't members the condition
    // becomes 0 = false, which holds, so the same two values serve every kind of subject.
    elenco = !membri ? u"0"_s : delConto ? elencoDellAnno : u"fl_iscritto_elenco"_s;
    unione = u"JOIN %1 ON %1.%2 = q.cd_matr"_s.arg(tabella.nome, tabella.chiave);
    dove = {u"q.cd_tip_collegio = ? AND %1 = ?"_s.arg(elenco), {sua, scelta.soggetti == Soggetti::Elenco}};
    if (scelta.cdMatr != 0)
        dove += {u" AND q.cd_matr = ?"_s, {scelta.cdMatr}};
    // The years of competence are bound as text elsewhere; the CAST makes the comparison with an
    // int a numeric one.
    dove += traNumeri(u"CAST(q.cd_ann_comp AS INTEGER)"_s, scelta.dallAnno, scelta.allAnno);
}

Condizione traNumeri(const QString &colonna, int dal, int al)
{
    // The limits are independent: from 2020 to 0 leaves only the condition >= 2020.
    return (dal > 0 ? Condizione{u" AND %1 >= ?"_s.arg(colonna), {dal}} : Condizione{})
           + (al > 0 ? Condizione{u" AND %1 <= ?"_s.arg(colonna), {al}} : Condizione{});
}

Condizione nelPeriodo(const QString &colonna, const SceltaStampaQuote &scelta)
{
    return scelta.dal.isValid() || scelta.al.isValid() ? eAnche(traDate(colonna, scelta.dal, scelta.al)) : Condizione{};
}

QString dataVersamento(const SceltaStampaQuote &scelta)
{
    // A payment with no day of credit counts by its day of payment, instead of dropping out of the
    // period.
    return scelta.perAccredito ? u"COALESCE(q.dt_accredito, q.dt_versamento)"_s : u"q.dt_versamento"_s;
}

Report apriStampa(const Sessione &sessione, const QString &file, const QString &intestazione1,
                  const QString &intestazione2)
{
    Report report = Stampe::apriReport(sessione, file);
    report.offri(u"Intestazione1"_s, intestazione1);
    report.offri(u"Intestazione2"_s, intestazione2);
    return report;
}

void impostaGruppi(Report &report, const SceltaStampaQuote &scelta)
{
    report.offri(u"flgRaggruppaAnno"_s, scelta.perAnno);
    report.offri(u"flgRaggruppaTipoVersamento"_s, scelta.perVersamento);
    report.offri(u"flgRaggruppaTipoPagamento"_s, scelta.perPagamento);
    report.offri(u"flgDettaglio"_s, !scelta.soloRiepilogo);
}

Report stampaQuote(const Sessione &sessione, const SceltaStampaQuote &scelta)
{
    switch (scelta.tipo) {
    case SceltaStampaQuote::Pagamenti:
    case SceltaStampaQuote::Abbuoni: return StampaElenco(sessione, scelta);
    case SceltaStampaQuote::Resoconto: return StampaResoconto(sessione, scelta);
    case SceltaStampaQuote::Nazionale: return StampaPagamentiCNOG(sessione, scelta);
    // The three kinds of statement and the letters. A Tipo added to the enum would land here too,
    // unless it gets its own case.
    default: return StampaEstrattiConto(sessione, scelta);
    }
}

} // namespace Quote
