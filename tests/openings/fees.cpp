#include "fees/generation/parameters/fee_set.h"
#include "openings/openings.h"

namespace {

using namespace Quote;

// A set that has not been run yet.
Apertura::Prepara conParametri(Soggetti soggetti)
{
    return [soggetti](RegistroProva &) {
        Passaggio apertura = passaggio(soggetti);
        apertura.dati = ParametriQuota{
            .ambito = {2027, soggetti}, .criteri = {.quotaUnica = true}, .importo = Euro::daCentesimi(7000)};
        return apertura;
    };
}

const Aperture aperture{
    {u"frmQuoteParametri", passaggio(Soggetti::Albo)},
    {u"frmQuoteParametri", passaggio(Soggetti::Praticanti)},
    {u"frmQuoteGenerazione", conParametri(Soggetti::Albo)},
    {u"frmQuoteGenerazione", conParametri(Soggetti::Praticanti)},
    {u"frmQuoteGenerazione", passaggio(Soggetti::Societa)},
};

} // namespace
