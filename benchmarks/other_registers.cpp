/*
 * Times three windows of the external persons and groups, each from its creation to the picture
 * that grab paints. The count comes first, so a register without them is refused rather than
 * timed.
 */
#include "benchmark.h"
#include "core/window.h"
#include "registers/other/external/external_persons.h"

// 5,000 external persons and a group of 500, from the opening of each window to its picture.
namespace {

const Misurazione misurazione(u"esterni e gruppi", [](Banco &banco) {
    if (banco.db.valore(u"SELECT COUNT(*) FROM simpatizzante"_s).toInt() < 5000)
        throw Errore(u"Il registro grande non ha gli esterni: va cancellato e rifatto."_s);
    const auto apre = [&banco](const QString &nome, const Passaggio &apertura) {
        // Name and opening are copied, since the closure outlives the references that this call
        // was given.
        return [&banco, nome, apertura] { Catalogo::crea(banco.sessione, nome, apertura, nullptr)->grab(); };
    };
    banco.misura(u"elenco degli esterni"_s, apre(u"frmSimp"_s, {}), 100);
    banco.misura(u"ricerca degli esterni per provincia"_s,
                 apre(u"frmlsimp"_s, {.dati = Esterni::Ricerca{{{u"cd_provincia_ab"_s, u"BO"_s}}}}), 100);
    banco.misura(u"componenti di un gruppo"_s, apre(u"componenti"_s, {.classe = u"G"_s, .cdMatr = 1}), 50);
});

} // namespace
