/*
 * Measures opening the trainees' reports window, the expiry notices and the cancellation of a
 * thousand trainees, all within one transaction that is not committed here.
 */
#include "benchmark.h"
#include "core/window.h"
#include "registers/trainee_procedures/expiries.h"

// Notices, reminders and the mass cancellation, among 2,000 trainees.
namespace {

const Misurazione misurazione(u"pratiche dei praticanti", [](Banco &banco) {
    const Transazione annullata(banco.db);
    // Runs before the notices and before the cancellation, as both work on expired trainees and
    // the cancellation changes them. It puts numbers 1 to 1000 back to a training that ended in
    // 2016.
    const auto scaduti = [&banco] {
        banco.db.esegui(
            u"UPDATE praticante SET cd_stato_corr = 'FP', dt_iscrizione = '2015-01-01', dt_inizio_pratica = "
            "'2015-01-01', dt_fine_pratica = '2016-07-01' WHERE cd_matr BETWEEN 1 AND 1000"_s);
    };
    banco.misura(
        u"apertura delle relazioni dei praticanti"_s,
        [&] {
            const auto finestra = Catalogo::crea(banco.sessione, u"frm16"_s, {}, nullptr);
            finestra->show();
            finestra->grab();
        },
        400);
    banco.misura(u"avvisi sui praticanti"_s, [&] { ScadenzePrat::AvvisoScadenzaPraticanti(banco.sessione); }, 50,
                 {.prima = scaduti});
    banco.misura(u"cancellazione di 1.000 praticanti"_s,
                 [&] { ScadenzePrat::cancellaScaduti(banco.sessione, banco.sessione.dialogo.oggi()); }, 1000,
                 {.prima = scaduti});
});

} // namespace
