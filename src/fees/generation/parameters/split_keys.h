#pragma once

#include "fees/generation/parameters/fee_set.h"
#include "ui/lists.h"

// The boxes by which the user says what a fee depends on, and the rules that keep them consistent.
namespace Quote {

enum class Criterio {
    QuotaUnica,
    Iscrizione,
    PrimaIscrizione,
    Anzianita,
    Nascita,
    Tribunale,
    Sezione,
    StatoCassa,
    Categoria,
    Abilitazione,
};

bool offerto(Criterio criterio, const Edizione &edizione, Soggetti soggetti);
bool spuntato(Criterio criterio, const Criteri &criteri);
// A box is ticked or cleared; those that don't go with it are cleared.
Criteri spunta(Criteri criteri, Criterio criterio, bool si, Soggetti soggetti);

// The values that a key can take, with their codes as texts.
std::vector<VoceLista> valoriChiave(const Sessione &sessione, Suddivisione suddivisione);

} // namespace Quote
