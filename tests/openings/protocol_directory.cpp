/*
 * Lists the openings of the windows that choose or manage correspondents, groups, components,
 * topics, resolutions and files. No entry here has to prepare the register: the operation, class,
 * row or typed choice in the Passaggio is enough to tell one way of working from another.
 */
#include "openings/openings.h"
#include "protocol/service/file_assignment.h"
#include "protocol/service/pickers.h"

namespace {

using namespace Protocollo;

// Entries with riga = 1 or SceltaFascicolo{1} count on the sample having a row with that key.
const Aperture aperture{
    {u"frmProtCorrispondenti", Passaggio{}},
    {u"frmProtAggGruppiStAss", {.classe = u"G"_s}},
    {u"frmProtAggGruppiStAss", {.classe = u"A"_s}},
    {u"frmProtAggGruppiStAss", {.classe = u"S"_s}},
    {u"frmProtAggGruppiStAss", {.classe = u"E"_s}},
    {u"frmProtRicCorrispondente", {.operazione = u"RA"_s}},
    {u"frmProtRicCorrispondente", {.operazione = u"SC"_s}},
    {u"frmProtListaComponenti", {.riga = 1, .testo = u"Consiglio Direttivo"_s}},
    {u"frmProtRicComponenti", {.operazione = u"A"_s, .riga = 1}},
    {u"frmProtRicComponenti", {.operazione = u"P"_s, .riga = 1}},
    {u"frmProtRicComponenti", {.operazione = u"C"_s, .riga = 1}},
    {u"frmProtListaGenerazione", {.riga = 1}},
    {u"frmProtSelContenuti", {.dati = SceltaArgomenti{{2}}}},
    {u"frmDelibSelContenuti", {.dati = SceltaArgomenti{{2}}}},
    {u"frmDelibRegistrazione", Passaggio{}, {.timbri = {u"Username"_s}}},
    {u"frmFascicoli", Passaggio{}},
    {u"frmFascicoli", {.dati = SceltaFascicolo{1}}},
};

} // namespace
