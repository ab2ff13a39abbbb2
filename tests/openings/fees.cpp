/*
 * Declares the openings of the fee windows, for registered members, trainees and companies.
 * Windows that generate fees for the first two receive a ready set of parameters, while the one
 * for companies starts without.
 */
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

// Whoever may print a receipt leaves its traces.
const Eccezioni conRicevute{
    .scritteDaTutti = {u"tmp_morosi"_s, u"quote_pagate.ds_versatoLettere"_s, u"quote_pagate.fl_ricevuta_stampata"_s}};

const Aperture aperture{
    {u"frmQuoteParametri", passaggio(Soggetti::Albo)},
    {u"frmQuoteParametri", passaggio(Soggetti::Praticanti)},
    {u"frmQuoteGenerazione", conParametri(Soggetti::Albo)},
    {u"frmQuoteGenerazione", conParametri(Soggetti::Praticanti)},
    {u"frmQuoteGenerazione", passaggio(Soggetti::Societa)},
    {u"frmQuoteEC", conIscritto(u"GQ"_s), conRicevute},
    {u"frmQuoteEC", conPraticante(u"GQ"_s), conRicevute},
    {u"frmQuoteStampaRicevute", Passaggio(), conRicevute},
    {u"frmQuoteStampa2", Passaggio()},
    {u"frmQuoteStampa2", conIscritto(u"EC"_s)},
    {u"frmStampaMorosi", passaggio(Soggetti::Albo)},
    {u"frmStampaMorosi", passaggio(Soggetti::Praticanti)},
};

} // namespace
