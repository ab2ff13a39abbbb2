/*
 * Produces the two exam reports: the trainees admitted on a given day and the candidates of the
 * exam with the highest key.
 */
#include "paper/paper.h"
#include "prints/data/exam_query.h"
#include "prints/data/report_printing.h"
#include "registers/exam/participants.h"

namespace {

const ProvaReport ammessi(u"elprat_abil.rpt", [](RegistroProva &prova, Report &report) {
    // Must come before apriElenco, which is given no date and so relies on what this call has
    // prepared.
    Stampe::SQLPraticantiAmmessiEsame(prova.db, QDate(2026, 10, 15), true);
    report = Stampe::apriElenco(prova.sessione, u"elprat_abil.rpt"_s, u"P");
});

const ProvaReport candidati(u"EsamiMinistero.rpt", [](RegistroProva &prova, Report &report) {
    const int esame =
        prova.db.valore(u"SELECT MAX(ID_esami_abilitazione) FROM esami_abilitazione_praticanti"_s).toInt();
    report = Esami::perMinistero(prova.sessione, esame, {});
});

} // namespace
