/*
 * Times the search for practices up to the filled grid, and the Word list of them all up to its
 * saved file. A register with fewer than 2,000 practices stops the run at once.
 */
#include "benchmark.h"
#include "registers/practices/practice_prints.h"
#include "ui/grid.h"

// 2,000 practices of four members.
namespace {

const Misurazione misurazione(u"studi associati", [](Banco &banco) {
    if (banco.db.valore(u"SELECT COUNT(*) FROM associati"_s).toInt() < 2000)
        throw Errore(u"Il registro grande non ha gli studi associati: va cancellato e rifatto."_s);
    // Made once, outside the timed work, which then builds the query and shows its rows.
    Griglia griglia({{u"ds_descrizione"_s, u"Denominazione"_s}});
    banco.misura(
        u"ricerca degli studi per stato e anno"_s,
        [&] {
            const Studi::Filtro filtro{.stati = {u"IS"_s}, .anno = 2024};
            const Condizione sql = Studi::elenco(filtro.condizione(Studi::Filtro::Elenco), filtro.ordine);
            griglia.mostra(banco.db, sql.testo, sql.valori);
        },
        50);
    const QTemporaryDir cartella;
    banco.misura(
        u"elenco Word di tutti gli studi"_s,
        [&] { StampeStudi::elenco(banco.sessione, {}).salva(cartella.filePath(u"studi.docx"_s)); }, 2000);
});

} // namespace
