/*
 * Replaces the report handed over with the one that the program builds, for list 1 and for the
 * register of deliberations.
 */
#include "paper/paper.h"
#include "protocol/directory/deliberations/council_register.h"
#include "protocol/directory/lists/lists.h"

namespace {

const ProvaReport lista(u"stprotlista.rpt",
                        [](RegistroProva &prova, Report &report) { report = Liste::stampa(prova.sessione, 1); });
const ProvaReport delibere(u"eldelib.rpt", [](RegistroProva &prova, Report &report) {
    report = RegistroDelibere::stampa(prova.sessione);
});

} // namespace
