#include "national/link/notices.h"
#include "openings/openings.h"

namespace {

const Aperture aperture{
    {u"frmParametri12", {.dati = AlboUnico::Notifica{.parti = AlboUnico::FlStudio, .confrontata = true}}},
    {u"frmParametri12", {.dati = AlboUnico::Notifica{.FlSTP = true, .parti = AlboUnico::FlCompleta}}},
};

} // namespace
