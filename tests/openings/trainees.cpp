/*
 * Lists the openings of the trainee's own windows, all on the sample's first trainee.
 */
#include "openings/openings.h"

namespace {

const Aperture aperture{
    {u"frm12", conPraticante(u"I"_s), {.senzaFlagWeb = true}},
    {u"pratreca", conPraticante(), {.senzaFlagWeb = true}},
    {u"frmDatiPrat", conPraticante()},
    {u"FrmCambioStudio", conPraticante(), {.atto = true}},
    {u"FrmGestCambi", conPraticante()},
};

} // namespace
