/*
 * Prepares StampaRSO.rpt by working out the survey first and then heading the page from the same
 * options.
 */
#include "national/communications/survey.h"
#include "paper/paper.h"

namespace {

const ProvaReport rilevazione(u"StampaRSO.rpt", [](RegistroProva &prova, Report &report) {
    const Rilevazione::Opzioni opzioni{.dal = {2026, 1, 1}, .al = {2026, 3, 31}, .perSesso = true};
    Rilevazione::elabora(prova.sessione, opzioni);
    Rilevazione::intesta(report, prova.sessione, opzioni);
});

} // namespace
