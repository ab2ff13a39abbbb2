/*
 * Fills the trainee reports for the paper tests: each registration names a report and gives a
 * function that leaves the finished one in the reference it receives.
 */
#include "paper/paper.h"
#include "prints/data/report_printing.h"
#include "registers/lists/selection.h"
#include "registers/trainee_procedures/applications/application_list.h"
#include "registers/trainee_procedures/follow_up/checks.h"
#include "registers/trainees/print/custom_print.h"

namespace {

const ProvaReport personalizzata(u"par_prat.rpt", [](RegistroProva &prova, Report &report) {
    // The selection is written first, then prepared, and the report is opened last. The layout is
    // read by name and dereferenced at once, so the sample must contain it.
    Selezione::scriviPraticanti(prova.sessione, {1, 2, 3});
    StampaPraticanti::prepara(prova.sessione, *StampaPraticanti::prospetti.leggi(prova.db, u"Residenza e studio"_s),
                              StampaPraticanti::PerCap);
    report = Stampe::apriElenco(prova.sessione, u"par_prat.rpt"_s, u"P");
});

const ProvaReport controlli(u"ControlloPratica*", [](RegistroProva &prova, Report &report) {
    // The old layout is looked at before the assignment replaces it: whether it has groups decides
    // the last argument.
    report = ControlliPrat::delPeriodo(prova.sessione, {}, {}, report.layout().gruppi.empty());
});

const ProvaReport domande(u"DomandePraticanti.rpt", [](RegistroProva &prova, Report &report) {
    QList<qint64> righe;
    for (const Riga &domanda : prova.db.righe(u"SELECT rowid FROM tb_domande_prat"_s))
        righe << domanda.lungo(0);
    report = DomandePrat::report(prova.sessione, righe);
});

} // namespace
