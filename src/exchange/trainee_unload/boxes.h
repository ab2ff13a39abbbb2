#pragma once

#include "core/edition.h"

#include <set>

// The groups of a trainee's data that can be unloaded.
namespace Scarico::Prat {

// The numbers are those in the names of the window's boxes.
enum Casella {
    CognomeNome,
    DataLuogoNascita,
    Sesso,
    StatoCivile,
    CodiceFiscale,
    IndirizzoInvioCorrispondenza,
    Domicilio,
    Residenza,
    AltriRecapiti,
    TelResidenza,
    TelDomicilio,
    Email,
    StudioPraticantato,
    CambiStudio,
    TitoliStudio,
    AltriDati,
    DatiRegistroPraticanti = 17,
    Status,
    DataIscrizione,
    DataInterruzione,
    DataCancellazione,
    DataInizioPratica,
    DataFinePratica,
    ControlloSvolgimentoPratica,
    DatiCassaPrevidenza,
    Tesserino,
    Abilitazione,
    DataPassaggioBA
};
using Caselle = std::set<Casella>;

struct Offerta
{
    Casella casella;
    QStringView tag; // what saved layouts know it by
    QStringView testo;
    QStringView soloIn = {}; // the edition that enables it

    bool abilitata(const Edizione &edizione) const { return soloIn.isEmpty() || edizione.codice == soloIn; }
};
std::span<const Offerta> offerte(); // in the order of the screen

} // namespace Scarico::Prat
