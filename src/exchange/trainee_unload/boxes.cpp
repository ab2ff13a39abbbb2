#include "exchange/trainee_unload/boxes.h"

namespace Scarico::Prat {

std::span<const Offerta> offerte()
{
    static constexpr Offerta tutte[]{
        {CognomeNome, u"CognomeNome", u"Cognome e Nome"},
        {DataLuogoNascita, u"DataLuogoNascita", u"Data e Luogo di nascita"},
        {Sesso, u"Sesso", u"Sesso"},
        {StatoCivile, u"StatoCivile", u"Stato civile"},
        {CodiceFiscale, u"CodiceFiscale", u"Codice Fiscale"},
        {IndirizzoInvioCorrispondenza, u"IndirizzoInvioCorrispondenza", u"Indirizzo Invio Corrisp."},
        {Domicilio, u"Domicilio", u"Domicilio"},
        {Residenza, u"Residenza", u"Residenza"},
        {AltriRecapiti, u"AltriRecapiti", u"Altri Recapiti"},
        {TelResidenza, u"TelResidenza", u"Tel Residenza"},
        {TelDomicilio, u"TelDomicilio", u"Tel Domicilio"},
        {Email, u"Email", u"Email / PEC"},
        {StudioPraticantato, u"StudioPraticantato", u"Studio del Praticantato"},
        {CambiStudio, u"CambiStudio", u"Cambi Studio"},
        {TitoliStudio, u"TitoliStudio", u"Titoli di Studio"},
        {AltriDati, u"AltriDati", u"Altri Dati"},
        {DatiRegistroPraticanti, u"DatiRegistroPraticanti", u"Dati Registro Praticanti"},
        {Status, u"Status", u"Status"},
        {DataIscrizione, u"DataIscrizione", u"Data Iscrizione"},
        {DataInterruzione, u"DataInterruzione", u"Data Interruzione"},
        {DataCancellazione, u"DataCancellazione", u"Data Cancellazione"},
        {DataInizioPratica, u"DataInizioPratica", u"Data Inizio Pratica"},
        {DataFinePratica, u"DataFinePratica", u"Data Fine Pratica"},
        {ControlloSvolgimentoPratica, u"ControlloSvolgimentoPratica", u"Controllo Svolgimento Pratica"},
        {DatiCassaPrevidenza, u"DatiCassaPrevidenza", u"Dati Cassa Previdenza", u"LUMERADO"},
        {Tesserino, u"Tesserino", u"Tesserino"},
        {Abilitazione, u"Abilitazione", u"Abilitazione"},
        {DataPassaggioBA, u"DataPassaggioBA", u"Data Passaggio da Sez. B ad A", u"DORVALIS"},
    };
    return tutte;
}

} // namespace Scarico::Prat
