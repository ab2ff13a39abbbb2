/*
 * Lists the openings of the print and statistics windows, where the same window appears once for
 * each operation or class that it is opened with. Two entries also need a person, so they take the
 * sample's first member or trainee.
 */
#include "openings/openings.h"

namespace {

const Aperture aperture{
    {u"frmstampa", {.operazione = u"PC"_s}},        {u"frmstampa", {.operazione = u"ES"_s}},
    {u"frmstampa", conIscritto(u"SS"_s)},           {u"frmstampa", conPraticante(u"PS"_s)},
    {u"frmstampa2", {.operazione = u"SP"_s}},       {u"frmstampa2", {.operazione = u"AB"_s}},
    {u"frmstampa2", {.operazione = u"ST"_s}},       {u"frmStampeUtenteElenco", {.classe = u"C"_s}},
    {u"frmStampeUtenteElenco", {.classe = u"P"_s}}, {u"frmStampeUtenteElenco", {.operazione = u"DUV_C"_s}},
    {u"frmstat", {.operazione = u"PC"_s}},          {u"frmstat", {.operazione = u"PE"_s}},
    {u"frmstat", {.operazione = u"PP"_s}},          {u"frmstat3", {.operazione = u"RE"_s}},
    {u"frmstat3", {.operazione = u"SS"_s}},
};

} // namespace
