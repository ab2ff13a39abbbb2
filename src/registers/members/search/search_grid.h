#pragma once

#include "registers/lists/filter.h"
#include "registers/members/search/search.h"
#include "ui/grid.h"

// The columns of the register search, in every edition.
namespace GrigliaAlbo {

constexpr int altezzaFoto = 96; // of the rows that show one

struct Opzioni
{
    bool foto = false;
    bool altroRecapito = false;
    bool elezioni = false;
    int autocertificazione = 0; // year of the self-certifications to show
    bool anzianita = false; // check the seniority date
};

std::vector<ColonnaGriglia> colonne(const Sessione &sessione, const RicercaAlbo &ricerca, const Opzioni &opzioni);
// The columns that hold something only for some members show themselves when they do.
void mostraColonneUsate(const Sessione &sessione, Griglia &griglia, const Opzioni &opzioni);
// Suspended, cancelled and applying members by colour, and those whose seniority date doesn't agree with their events.
ModelloGriglia::Colore colori(const Sessione &sessione, const RicercaAlbo &ricerca, const Opzioni &opzioni);
QString legenda(const RicercaAlbo &ricerca, const Opzioni &opzioni); // of these colours, as HTML

// The columns that can be chosen and filtered, as the grid shows them now.
claCampi campi(const Sessione &sessione, const RicercaAlbo &ricerca, const Griglia &griglia);
void aggiornaPosizioni(claCampi &campi, const Griglia &griglia); // after the user moved columns

} // namespace GrigliaAlbo
