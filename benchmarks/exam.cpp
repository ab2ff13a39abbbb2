/*
 * Times the exam's window as it looks for the trainees to admit, then the enrolment of 1,000 of
 * them in a new exam. Both run in one transaction that is left unconfirmed, so the cleared dates
 * and the new exam don't stay in the register.
 */
#include "benchmark.h"
#include "core/window.h"
#include "registers/exam/exams.h"

// The qualifying exam, among 2,000 trainees.
namespace {

const Misurazione misurazione(u"esame", [](Banco &banco) {
    const Transazione annullata(banco.db);
    const auto finestra = Catalogo::crea(banco.sessione, u"frmStatEsamiAbilit"_s, {}, nullptr);
    finestra->show();
    finestra->findChild<QLineEdit *>(u"mskDataEsame"_s)->setText(u"15/10/2030"_s);
    banco.misura(u"ammessi all'esame, con le date di fine pratica"_s,
                 [&] {
                     // The click runs the search, and grab then has the window painted, so that
                     // drawing the result counts too.
                     finestra->findChild<QPushButton *>(u"cmdTrova"_s)->click();
                     finestra->grab();
                 },
                 500, {.prima = [&] { banco.db.esegui(u"UPDATE praticante SET dt_fine_pratica = NULL"_s); }});

    const int esame = int(Esami::tabella.aggiungi(banco.db, {{u"Istituto1"_s, u"I.T.I. DEL PORTO"_s}}));
    // Kept outside the work, so that the step before each repetition can take out those enrolled
    // by the last one. It is empty the first time.
    QVariantList chiavi;
    banco.misura(u"iscrizione di 1.000 candidati"_s,
                 [&] {
                     chiavi = Esami::ammissibili(banco.db, esame, {QDate(2000, 1, 1), QDate(2030, 1, 1)}).mid(0, 1000);
                     // With fewer candidates the time would be that of a smaller job, so the
                     // measurement fails instead.
                     if (Esami::iscrivi(banco.db, esame, chiavi) != 1000)
                         throw Errore(u"Mancano candidati"_s);
                 },
                 100, {.prima = [&] { Esami::togli(banco.db, esame, chiavi); }});
});

} // namespace
