#pragma once

#include "core/session.h"

#include <set>

// The groups of a member's data that can be unloaded, and which of them each edition offers.
namespace Scarico {

// The numbers are those in the names of the window's boxes.
enum Casella {
    Nominativo,
    Nascita,
    Sesso,
    StatoCivile,
    AltriRecapiti,
    Corrispondenza,
    RecapitoProf,
    Residenza,
    Email,
    CodiceFiscale,
    PartitaIva,
    Studio,
    TelResidenza,
    TelStudio,
    Settori,
    DatiAlbo,
    Status,
    Titoli,
    Abilitazione,
    Attestati,
    Cassa,
    Tribunale,
    Iscrizione,
    Sospensione,
    Cancellazione,
    PrimaIscrizione,
    Preferenze,
    Nomine,
    AltreAttivita = 29,
    Specifiche,
    DatiIscrizione,
    StoricoProposte,
    StoricoNomine,
    Lingue,
    AltreAbilitazioni,
    AltriAlbi,
    AltriDati,
    Professionali,
    Prevalente,
    Disponibilita,
    Facoltative,
    Occupazioni,
    Consulenze,
    Sorteggi,
    Tesserino,
    Comprensorio,
    Anzianita,
    Privacy,
    Questionario,
    Strumenti,
    Professori,
    Sigillo,
    Praticantato,
    Decesso,
    Provvedimenti
};
using Caselle = std::set<Casella>;

struct Offerta
{
    Casella casella;
    QString testo;
    QString colonna; // of tb_st_scarico; empty for a box that layouts don't keep
    bool visibile;
    bool abilitata;
};
// In the order of the screen, column after column.
std::vector<Offerta> ImpostaCaselle(const Sessione &sessione);

// The questionnaire takes the place of the four groups of other data.
Caselle escluseDa(Casella casella);

} // namespace Scarico
