/*
 * Declares the openings of shared dialogs, choosers and letter printing, most of which need their
 * data handed over rather than read from a row.
 */
#include "openings/openings.h"
#include "registers/common/people/tax_code_check.h"
#include "registers/lists/choosers.h"
#include "registers/lists/filter.h"

namespace {

using enum ClassiOfferte::Classe;

// The two tax codes for frmFisc2 differ only in their last character, X against W, so the
// comparison has a difference to show.
const Aperture aperture{
    {u"frmFisc2",
     {.dati = CodiceFiscale::Confronto{u"RSSNNA80E47D704X"_s, u"RSSNNA80E47D704W"_s, u"ROSSI"_s, u"ANNA"_s}}},
    {u"frmIstatByElenco", conIscritto({}, ComuneCercato{u"BOLOGNA"_s, u"40100"_s})},
    {u"frmclasse", {.dati = ClassiOfferte{{Ravi, ElencoSpeciale, Praticante, Esterno, Ente}}}},
    {u"frmRicerca", {.classe = u"S"_s}},
    {u"frmRicerca", {.classe = u"E"_s}},
    {u"frmSelezioneAvanzata", {.dati = PersoneDaScegliere{{u"ROSSI ANNA - 101"_s, u"VERDI LUCA - 102"_s}}}},
    {u"frmFiltro", {.dati = CampiGriglia{u"Professionisti"_s, {{u"cognome"_s, u"ds_cognome"_s, u"Cognome"_s}}}}},
    {u"frmStampaLettere", conIscritto()},
    {u"frmStampaLettere", conIscritto(u"A"_s)},
};

} // namespace
