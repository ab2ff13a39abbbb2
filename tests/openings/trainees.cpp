#include "openings/openings.h"

namespace {

const Aperture aperture{
    {u"frm12", conPraticante(u"I"_s)},  {u"pratreca", conPraticante()},
    {u"frmDatiPrat", conPraticante()},  {u"FrmCambioStudio", conPraticante(), {.atto = true}},
    {u"FrmGestCambi", conPraticante()},
};

} // namespace
