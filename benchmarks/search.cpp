#include "registers/members/search/search.h"

#include "benchmark.h"
#include "core/window.h"
#include "ui/grid.h"

#include <sqlite3.h>

// The register search on a large register.
namespace {

// The same statement in the bare engine, every value read.
void soloMotore(sqlite3 *motore, const Condizione &sql)
{
    sqlite3_stmt *istruzione = nullptr;
    if (sqlite3_prepare_v2(motore, sql.testo.toUtf8().constData(), -1, &istruzione, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(motore));
    for (int i = 0; i < sql.valori.size(); ++i) {
        const QByteArray valore = sql.valori[i].toString().toUtf8();
        if (sql.valori[i].typeId() == QMetaType::Int)
            sqlite3_bind_int(istruzione, i + 1, sql.valori[i].toInt());
        else
            sqlite3_bind_text(istruzione, i + 1, valore.constData(), int(valore.size()), SQLITE_TRANSIENT);
    }
    while (sqlite3_step(istruzione) == SQLITE_ROW) {
        for (int colonna = 0; colonna < sqlite3_column_count(istruzione); ++colonna)
            sqlite3_column_text(istruzione, colonna);
    }
    sqlite3_finalize(istruzione);
}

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
    banco.misura(
        u"una lettera che nessuno ha, nella lista"_s, [&] { finestra->findChild<Griglia *>()->keyboardSearch(u"#"_s); },
        300);

    sqlite3 *motore = nullptr;
    sqlite3_open(banco.db.percorso().toUtf8().constData(), &motore);
    const auto chiudi = qScopeGuard([motore] { sqlite3_close(motore); });
    sqlite3_exec(motore, "PRAGMA cache_size = -65536; PRAGMA temp_store = MEMORY", nullptr, nullptr, nullptr);
    const Condizione sql = RicercaAlbo{.stato = u""_s}.istruzione(banco.sessione);
    banco.confronta(
        u"la stessa, contro la sua istruzione"_s, [&] { cerca({}); }, [&] { soloMotore(motore, sql); }, 1.5);
});

} // namespace
