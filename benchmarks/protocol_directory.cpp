/*
 * Times the statistics of correspondents, one letter typed in two search windows, and the filling
 * of a list with the members. All of it runs in one transaction, because the list needs a row of
 * its own that the shared register should not keep.
 */
#include "benchmark.h"
#include "core/window.h"
#include "protocol/directory/correspondents/correspondents.h"
#include "protocol/directory/lists/generation.h"
#include "protocol/directory/lists/lists.h"

// The protocol's address book and lists, over 300,000 entries and 30,000 members.
namespace {

// The clear before each run is needed: QLineEdit sends textChanged only when the text differs, so
// a second "r" over the first would start no search.
void battute(Banco &banco, const QString &nome, const QString &finestra, const Passaggio &apertura)
{
    const auto aperta = Catalogo::crea(banco.sessione, finestra, apertura, nullptr);
    aperta->show();
    auto *testo = aperta->findChild<QLineEdit *>();
    banco.misura(nome,
                 [&] {
                     testo->setText(u"r"_s);
                     aperta->grab();
                 },
                 50, {.prima = [testo] { testo->clear(); }});
}

const Misurazione misurazione(u"rubrica", [](Banco &banco) {
    const Transazione annullata(banco.db);
    const Condizione statistica =
        Corrispondenti::Elenco{.vista = Corrispondenti::Elenco::Statistica}.istruzione(banco.sessione);
    banco.misura(
        u"statistica dei corrispondenti"_s, [&] { banco.db.tutte(statistica.testo, statistica.valori); }, 300);

    constexpr int lista = 999;
    // Stands before the windows, since the second opens on this list.
    banco.db.esegui(u"INSERT INTO prot_liste VALUES (?, 'Tutti')"_s, lista);
    battute(banco, u"una lettera nella scelta dell'iscritto"_s, u"frmProtRicCorrispondente"_s, {.operazione = u"RA"_s});
    battute(banco, u"una lettera nell'aggiunta a una lista"_s, u"frmProtRicComponenti"_s,
            {.operazione = u"A"_s, .riga = lista});
    banco.misura(u"lista di tutti gli iscritti"_s, [&] { Liste::genera(banco.sessione, lista, {}); }, 150,
                 {.prima = [&] { Liste::svuota(banco.db, lista); }});
});

} // namespace
