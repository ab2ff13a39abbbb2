/*
 * Times the search window of the register through its own controls, then sets the same search
 * against its bare statement on a second connection. One window serves every measurement and keeps
 * its state: the letter and the sort work on the full list that the empty search before them has
 * loaded.
 */
#include "registers/members/search/search.h"

#include "bare_engine.h"
#include "benchmark.h"
#include "core/window.h"
#include "ui/grid.h"

// The register search on a large register.
namespace {

const Misurazione misurazione(u"ricerca", [](Banco &banco) {
    // As the user sees it: from the button to the painted list.
    const auto finestra = Catalogo::crea(banco.sessione, u"frmRicAlbo"_s, {.operazione = u"I"_s}, nullptr);
    finestra->show();
    const auto cerca = [&finestra](const QString &cognome) {
        finestra->findChild<QLineEdit *>(u"TxtCognome"_s)->setText(cognome);
        finestra->findChild<QPushButton *>(u"cmdRicerca"_s)->click();
        finestra->grab();
    };
    finestra->findChild<QAbstractButton *>(u"optZ3"_s)->click(); // whatever their status
    banco.misura(
        u"ricerca per inizio del cognome"_s, [&] { cerca(u"ROSS"_s); }, 100);
    banco.misura(
        u"ricerca di tutto il registro"_s, [&] { cerca({}); }, 1000);
    // No row matches, so the search can't stop early.
    banco.misura(
        u"una lettera che nessuno ha, nella lista"_s, [&] { finestra->findChild<Griglia *>()->keyboardSearch(u"#"_s); },
        300);

    banco.misura(
        u"tutto il registro per nome, con un clic"_s,
        [&] {
            auto *modello = finestra->findChild<Griglia *>()->modello();
            modello->sort(modello->colonna(u"cognome_nome"), Qt::AscendingOrder);
        },
        300);

    // This connection lacks what the program adds to its own, such as the collation taken out
    // below; the guard closes it even when a measurement throws.
    sqlite3 *motore = apriNudo(banco.db.percorso());
    const auto chiudi = qScopeGuard([motore] { sqlite3_close(motore); });
    Condizione sql = RicercaAlbo{.stato = u""_s}.istruzione(banco.sessione);
    sql.testo.remove(u" COLLATE nomi"_s); // which the engine doesn't have
    banco.confronta(
        u"la stessa, contro la sua istruzione"_s, [&] { cerca({}); }, [&] { soloMotore(motore, sql); }, 1.5);
});

} // namespace
