/*
 * Opens the registration window in four ways: incoming, outgoing with the optional settings
 * switched on, internal, and incoming with a member already chosen. The four share the same
 * exceptions for what a save or a look writes.
 */
#include "core/setting_names.h"
#include "openings/openings.h"

namespace {

// With all that an office can switch on.
Passaggio conTutto(Campione &prova)
{
    // The settings are changed in the session before the Passaggio is returned, so the window
    // already finds them when it is built. A setting added for this window belongs here too, or
    // its controls stay untested.
    clsVekGenerali &impostazioni = prova.sessione.impostazioni;
    impostazioni.ScriviByNome(u"ProtInserimentoMultiplo"_s, u"1"_s);
    impostazioni.imposta(Impostazioni::ProtocolloInformatico, 1);
    impostazioni.imposta(Impostazioni::ProtocolloAnnotazioniExt, 3);
    impostazioni.imposta(Impostazioni::ProtocolloArgomentiMultilivello, 3);
    impostazioni.imposta(Impostazioni::ProtocolloWorkflow, 1);
    impostazioni.imposta(Impostazioni::ProtocolloNumeroSuccessivo, 1);
    impostazioni.imposta(Impostazioni::ProtocolloFascicoliMultipli, true);
    impostazioni.imposta(Impostazioni::ProtocolloCampoPersonalizzato, u"Pratica"_s);
    return {.operazione = u"OUT"_s};
}

// Two columns only say which files are there; the electronic register logs who looks.
const Eccezioni delleVoci{.scritteDaTutti = {u"prot_reg_att"_s}, .timbri = {u"allegati"_s, u"Image"_s}};

const Aperture aperture{
    {u"frmProtRegistrazione", {.operazione = u"IN"_s}, delleVoci},
    {u"frmProtRegistrazione", conTutto, delleVoci},
    {u"frmProtRegistrazione", {.operazione = u"INT"_s}, delleVoci},
    {u"frmProtRegistrazione", conIscritto(u"IN"_s), delleVoci},
};

} // namespace
