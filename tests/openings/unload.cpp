#include "openings/openings.h"

namespace {

// Layouts are no data of the register: who may search may keep them.
const Aperture aperture{
    {u"frmUnloadData", {.classe = u"C"_s}, {.scritteDaTutti = {u"tb_st_scarico"_s}}},
    {u"frmUnloadDataPrat", {.classe = u"P"_s}, {.scritteDaTutti = {u"ScaricoDati"_s}}},
};

} // namespace
