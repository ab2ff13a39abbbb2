#include "benchmark.h"

#include "registers/common/status/status_engine.h"

namespace {

// What every night does for all, and every saved event for one.
const Misurazione status(u"status", [](Banco &banco) {
    banco.misura(
        u"storia di tutti"_s, [&] { Storia::tutte(banco.sessione); }, 100);
    clsStatus motore(banco.sessione);
    banco.misura(u"stato di tutti, da capo"_s, [&] {
        banco.db.esegui(u"DELETE FROM stato_attuale"_s);
        motore.ricostruisci();
    });
    banco.misura(u"stato di tutti, invariato"_s, [&] { motore.ricostruisci(); });
    banco.misura(u"stato di uno"_s, [&] { motore.ricostruisci(1); });
});

} // namespace
