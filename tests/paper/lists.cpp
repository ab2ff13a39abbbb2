/*
 * Produces the register prints, member and trainee lists, record cards and the document of
 * changes. The functions follow two patterns: some fill a working table for this session before
 * the report is opened, others set up a selection object and let it prepare the report. Most
 * replace the Report received, and some read its file name or formulas before doing so, to learn
 * which layout is under test.
 */
#include "paper/paper.h"
#include "prints/data/print_table.h"
#include "prints/lists/changes_document.h"
#include "prints/lists/criterion_list.h"
#include "prints/lists/custom_print.h"
#include "prints/lists/record_cards.h"
#include "prints/lists/register_print.h"
#include "prints/lists/trainee_list.h"
#include "prints/lists/user_reports.h"

namespace {

void conQStampa(RegistroProva &prova, Report &report)
{
    const SceltaStampa scelta{.situazione = {u"IS-SO-CA"_s, prova.dialogo.oggi()}};
    // Must precede StampaAlbo::apri: it builds the data for the same choice from which the title
    // and day are taken below.
    Stampe::creaQStampa(prova.sessione, scelta);
    // One function serves every Ute_ layout, so the name is taken from the report received before
    // that is replaced.
    report = StampaAlbo::apri(prova.sessione, QFileInfo(report.layout().file).fileName(),
                              StampaAlbo::titolo(scelta.situazione), scelta.situazione.giorno);
}

// As many groups as the layout has room for.
void personalizzata(RegistroProva &prova, Report &report)
{
    // The rows carry the workstation's name, which sets this session's selection apart from others
    // in the same table. The whole register is selected.
    prova.db.esegui(u"INSERT INTO tmp_rag (UserName, cd_matr) SELECT ?, cd_matr FROM ragioniere"_s,
                    prova.sessione.postazione);
    QVariantMap spunte;
    // The groups are numbered from the map's growing size: the first looks for Campo1, the second
    // for Campo2. With a layout that has Campo1 to Campo3, three groups are ticked and the rest
    // are entered as not ticked. The layout must be asked here, before the report is replaced.
    for (const auto &gruppo : StampaPersonalizzata::gruppi(prova.sessione))
        spunte.insert(gruppo.colonna, report.haFormula(u"Campo%1"_s.arg(spunte.size() + 1)));
    report = StampaPersonalizzata::prepara(prova.sessione, u"Prospetto"_s, spunte, StampaPersonalizzata::PerCognome);
}

ProvaReport::Prepara perCriterio(ElencoPerCriterio::Tipo tipo, int scelto)
{
    return [=](RegistroProva &prova, Report &report) {
        // Only the end of the period is set, to the sample's today.
        const ElencoIscritti elenco{.periodo = {.al = prova.dialogo.oggi()}};
        report = ElencoPerCriterio{tipo, scelto, elenco}.ImpostaSelezione(prova.sessione);
    };
}

ProvaReport::Prepara diPraticanti(ElencoPraticanti::Ordine ordine)
{
    return [=](RegistroProva &prova, Report &report) {
        report = ElencoPraticanti{.ordine = ordine}.prepara(prova.sessione);
    };
}

const ProvaReport elenchi[]{
    {u"elenco.rpt",
     [](RegistroProva &prova, Report &report) {
         report = ElencoIscritti{.periodo = {.al = prova.dialogo.oggi()}}.prepara(prova.sessione);
     }},
    {u"elencoleggi.rpt", perCriterio(ElencoPerCriterio::Abilitazione, 0)},
    {u"elenco818.rpt", perCriterio(ElencoPerCriterio::Abilitazione, 1)},
    {u"elspecial.rpt", perCriterio(ElencoPerCriterio::Specializzazione, 0)},
    {u"strumenti.rpt", perCriterio(ElencoPerCriterio::Strumentazione, 0)},
    {u"elprat.rpt", diPraticanti(ElencoPraticanti::PerNumero)},
    {u"elpraprf.rpt", diPraticanti(ElencoPraticanti::PerProfessionista)},
    {u"elprsca.rpt",
     [](RegistroProva &prova, Report &report) {
         // Every trainee gets the same past deadline, so the list does not depend on the dates in
         // the sample.
         prova.db.esegui(u"UPDATE praticante SET dt_scadenza_relazione = '2026-01-16'"_s);
         report = ElencoDaSollecitare(prova.sessione);
     }},
};
const ProvaReport albo(u"Ute_*", conQStampa);
const ProvaReport schedaDiIscritto(u"rstatus*", [](RegistroProva &prova, Report &report) {
    // Takes the member with the most events, to fill the card as far as the sample allows. With no
    // events the key would be 0.
    const QVariant chiave =
        prova.db.valore(u"SELECT cd_matr FROM status_ragioniere GROUP BY 1 ORDER BY COUNT(*) DESC"_s);
    report = schedaIscritto(prova.sessione, chiave.toInt());
});
const ProvaReport schedaDiPraticante(u"pstatus*", [](RegistroProva &prova, Report &report) {
    // The same choice for trainees: whoever has the most rows of status.
    const QVariant chiave =
        prova.db.valore(u"SELECT cd_matr FROM status_praticante GROUP BY 1 ORDER BY COUNT(*) DESC"_s);
    report = schedaPraticante(prova.sessione, chiave.toInt());
});
const ProvaReport inColonne(u"el_rag*", personalizzata);
const ProvaReport inRighe(u"par_rag*", personalizzata);
const ProvaReport praticanti(u"Utp_*", [](RegistroProva &prova, Report &report) {
    // Selects every trainee for this workstation; it must be done before prepara, which is not
    // given the list.
    prova.db.esegui(u"INSERT INTO tmp_prat (username, matricola) SELECT ?, cd_matr FROM praticante"_s,
                    prova.sessione.postazione);
    report = StampeUtente::prepara(prova.sessione, u"P"_s, QFileInfo(report.layout().file).fileName(), 0);
});

const ProvaModello variazioni(u"varia*", [](RegistroProva &prova, const QString &modello) {
    const QDate oggi = prova.dialogo.oggi();
    // Both documents are written in one call, covering the five years up to today, and the paths
    // come back in a fixed order: varia.doc is at 0, the other template at 1.
    const QStringList documenti =
        Variazioni::scriviDocumenti(prova.sessione, {oggi.addYears(-5), oggi}, prova.sessione.cartelle.padre());
    return std::vector{DocumentoWord(documenti.at(modello == u"varia.doc" ? 0 : 1))};
});

} // namespace
