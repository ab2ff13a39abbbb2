#include "openings/openings.h"

namespace {

const Aperture aperture{
    {u"frmParametri9", {.riga = 1}}, {u"frmParametri11", Passaggio(), {.atto = true}}, // its opener stores the account
};

} // namespace
