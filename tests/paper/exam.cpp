#include "paper/paper.h"
#include "prints/data/exam_query.h"

namespace {

const ProvaReport ammessi(u"elprat_abil.rpt", [](RegistroProva &prova, Report &) {
    Stampe::SQLPraticantiAmmessiEsame(prova.db, QDate(2026, 10, 15), true);
});

} // namespace
