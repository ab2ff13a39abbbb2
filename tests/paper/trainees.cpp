#include "paper/paper.h"
#include "registers/lists/selection.h"
#include "registers/trainees/print/custom_print.h"

namespace {

const ProvaReport personalizzata(u"par_prat.rpt", [](RegistroProva &prova, Report &) {
    Selezione::scriviPraticanti(prova.sessione, {1, 2, 3});
    StampaPraticanti::prepara(prova.sessione, *StampaPraticanti::prospetti.leggi(prova.db, u"Residenza e studio"_s),
                              StampaPraticanti::PerCap);
});

} // namespace
