/*
 * Measures how long it takes to calculate the trainees' dates and to search among them, within one
 * transaction that is not committed here. The search is timed against the bare engine, then once
 * more through its window.
 */
#include "bare_engine.h"
#include "benchmark.h"
#include "core/window.h"
#include "registers/trainees/dates/end_date.h"
#include "registers/trainees/dates/report_due.h"
#include "registers/trainees/search/search.h"

// The dates and the search of 2,000 trainees.
namespace {

const Misurazione misurazione(u"praticanti", [](Banco &banco) {
    const Transazione annullata(banco.db);
    // Empties both dates beforehand, so that a run has to work them out anew and does not find
    // those of the run before.
    const auto dimentica = [&banco] {
        banco.db.esegui(u"UPDATE praticante SET dt_fine_pratica = NULL, dt_scadenza_relazione = NULL"_s);
    };
    banco.misura(u"tutte le date di fine pratica"_s, [&] { Tirocinio::CalcolaFinePratica(banco.sessione); }, 300,
                 {.prima = dimentica});
    banco.misura(u"tutte le scadenze delle relazioni"_s, [&] { Tirocinio::CalcolaScadenzaRelazione(banco.sessione); },
                 300, {.prima = dimentica});

    // Odd numbers pass exam 9999, and every third from 1 gets the datum, so 1, 7 and 13 have both.
    banco.db.eseguiTutti(
        u"INSERT INTO esami_abilitazione (ID) VALUES (9999);"
        "INSERT OR IGNORE INTO altri_dati_prat SELECT cd_matr, 'DI', 1, 1, NULL FROM praticante WHERE cd_matr % 3 = 1;"
        "INSERT INTO esami_abilitazione_praticanti (ID_esami_abilitazione, cd_matr, cd_promosso) "
        "SELECT 9999, cd_matr, 'S' FROM praticante WHERE cd_matr % 2"_s);
    const Praticanti::Ricerca ricerca{
        .esame = 9999, .esito = u"S"_s, .dati = {{u"DI"_s, 1, 1}, {u"DI"_s, 1, 2}}, .bastaUno = true};
    const Condizione sql = ricerca.istruzione();
    banco.confronta(
        u"praticanti per esame e dati informativi"_s, [&] { ricerca.esegui(banco.db); },
        [&] { soloMotore(banco.db.maniglia(), sql); });

    // The window is built and shown outside the measurement, which covers only the click and the
    // painting.
    const auto finestra = Catalogo::crea(banco.sessione, u"RicPrat"_s, {.operazione = u"I"_s}, nullptr);
    finestra->show();
    banco.misura(u"tutti i praticanti, dal pulsante alla lista"_s, [&] {
        finestra->findChild<QPushButton *>(u"C3DRicerca"_s)->click();
        finestra->grab();
    });
});

} // namespace
