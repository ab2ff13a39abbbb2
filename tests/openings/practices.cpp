/*
 * Lists the ways to open the windows on associated practices, from an empty Passaggio to one that
 * names a practice or a person with a membership.
 */
#include "openings/openings.h"
#include "registers/other/groups/members.h"

namespace {

const Passaggio studio{.classe = u"A"_s, .cdMatr = 1, .nominativo = u"STUDIO"_s};
const Eccezioni senzaExcel{.daNonPremere = {u"ButEticTot"_s, u"ButEtic"_s}}; // an .xls starts the converter

// The entry opened on a single practice goes without the button exceptions.
const Aperture aperture{
    {u"frmAssociati", Passaggio{}, senzaExcel},
    {u"frmAssociati", studio},
    {u"frmAssociati", {.operazione = u"STP"_s}, senzaExcel},
    {u"frmAssociato", {.classe = u"S"_s, .cdMatr = 1, .dati = Componenti::Appartenenza{1, true}}},
    {u"frmLAsso", {.classe = u"S"_s, .cdMatr = 1}},
    {u"frmcertasso", studio},
};

} // namespace
