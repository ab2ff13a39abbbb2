/*
 * Produces the fee reports, receipts, defaulters' lists and reminder letters from the sample
 * register. Small factories turn a choice of options into the function that a table entry needs,
 * so that entries differ only by their options. The functions run later with the register, and add
 * there the rebates or receipt numbers that the layouts print.
 */
#include "fees/collections/receipts/receipt_prints.h"
#include "fees/collections/reports/fee_reports.h"
#include "fees/menu/fee_lists.h"
#include "fees/reminders/defaulters_list.h"
#include "fees/reminders/defaulters_report.h"
#include "fees/reminders/reminder_letter.h"
#include "fees/reminders/reminder_merge.h"
#include "letters/engine/letter_templates.h"
#include "paper/paper.h"

namespace {

using namespace Quote;
using enum SceltaStampaQuote::Tipo;

ProvaReport::Prepara stampa(const SceltaStampaQuote &scelta)
{
    return [scelta](RegistroProva &prova, Report &report) {
        // The captured choice is const inside the lambda, so the year is set on a copy.
        SceltaStampaQuote sua = scelta;
        // The year before the sample's today: 2025 when today is in 2026. It overrides any year in
        // the choice.
        sua.anno = prova.dialogo.oggi().year() - 1;
        // One fee in twenty gets a rebate, at progressivo 20, 40, 60 and so on, dated on its own
        // due date. The other fees are left as they were.
        prova.db.esegui(u"UPDATE quote_dovute SET ip_abbuonoEuro = 1000, dt_abbuono = dt_scadenza "
                        "WHERE progressivo % 20 = 0"_s);
        report = stampaQuote(prova.sessione, sua);
    };
}

ProvaReport::Prepara morosi(const SceltaMorosi &scelta, bool riepilogo)
{
    return
        [=](RegistroProva &prova, Report &report) { report = elencoMorosi(prova.sessione, scelta, riepilogo, true); };
}

const SceltaElencoQuote tutti{.anno = 2025, .albo = true, .elenco = true, .praticanti = true, .societa = true};

// The dot in patterns such as StmQuotePagate.* matters: without it they would also take
// StmQuotePagate2 and StmQuotePagateCNOG, which need other options.
const ProvaReport report[]{
    {u"StmECrag*", stampa({.tipo = Estratti})},
    {u"StmECrie*", stampa({.tipo = Estratti, .soloRiepilogo = true})},
    {u"StmEClet*", stampa({.tipo = LettereMorosi})},
    {u"StmQuotePagate.*", stampa({.tipo = Resoconto})},
    {u"StmQuotePagate2*", stampa({.tipo = Pagamenti, .perAnno = true, .perPagamento = true})},
    {u"StmQuoteAbbuono*", stampa({.tipo = Abbuoni})},
    {u"StmQuotePagateCNOG*", stampa({.tipo = Nazionale, .perAnno = true})},
    {u"StmElencoMorosi.*", morosi({.perVersamento = true}, false)},
    {u"StmElencoMorosiRiep*", morosi({.perVersamento = true}, true)},
    {u"StmElencoMorosiPrat*", morosi({.classe = u"P"_s, .situazione = QDate(2026, 12, 31)}, false)},
    {u"ricevuta.*",
     [](RegistroProva &prova, Report &report) {
         // Gives the first of the two payments a known receipt number; the second keeps what it
         // has.
         prova.db.esegui(u"UPDATE quote_pagate SET nr_ricevuta = 1518 WHERE progressivo = 1"_s);
         report = preparaRicevute(prova.sessione, {1, 2});
     }},
    {u"StmQuoteEuro*", [](RegistroProva &prova, Report &report) { report = elencoQuoteEmesse(prova.sessione, tutti); }},
    {u"StmRuoliEuro*", [](RegistroProva &prova, Report &report) { report = elencoQuoteARuolo(prova.sessione, tutti); }},
};

std::vector<Record> righe(RegistroProva &prova)
{
    const Condizione sql = sqlMorosi(prova.sessione, {{.soloMorosi = true}});
    // The limit is appended to the finished text, so sqlMorosi must not end with a limit or a
    // semicolon. Two rows are enough to show that a merge goes from one person to the next.
    return prova.db.tutte(sql.testo + u" LIMIT 2"_s, sql.valori);
}

ProvaModello::Componi sollecito(int tipo)
{
    return [tipo](RegistroProva &prova, const QString &) {
        // Needs at least one defaulter in the sample, since at(0) has no fallback. The type comes
        // from the table: 1, 2 or 3.
        return std::vector{StampaSollecito(prova.sessione, righe(prova).at(0), tipo)->lettera.documento()};
    };
}

const ProvaModello modelli[]{
    {u"Sollecito quota*", sollecito(1)},
    {u"Ultimo Avviso*", sollecito(2)},
    {u"Provvedimento Disciplinare*", sollecito(3)},
    {u"SU_Sollecito*",
     [](RegistroProva &prova, const QString &modello) {
         // Unlike the single letters, this one takes both rows and merges them into one document.
         const DatiSolleciti dati =
             datiSolleciti(prova.sessione, righe(prova), {false, prova.dialogo.oggi(), u"45/2026"_s, 120});
         const DocumentoWord principale = ModelliLettera::apri(prova.sessione, modello);
         return std::vector{DocumentoWord(unisciSolleciti(prova.sessione, principale, dati, true))};
     }},
};

} // namespace
