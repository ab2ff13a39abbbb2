#pragma once

#include "core/edition.h"
#include "ui/lists.h"

// A member's state with the pension fund (iscr_eppi), as his record offers it. The same code means different things
// from edition to edition; one that keeps no states of its own has those of TESSAVORNE.
namespace StatiCassa {

QString cassa(const Edizione &edizione); // what texts call the fund
const std::vector<VoceLista> &voci(const Edizione &edizione);
int codice(const Edizione &edizione, QStringView testo); // -1 when the record doesn't offer it
int nonIscritto(const Edizione &edizione);
QString sqlStato(const Edizione &edizione); // as his record shows it: who has none stored counts as not registered
bool conMatricola(const Edizione &edizione, int stato); // he has a number and a date of entry there

// Older states, by the codes of iscr_cassa_prev. Those that the record lacks are still there; for all of them, in
// words, see Stampe::statoCassa.
QStringList vecchi(const Edizione &edizione);

} // namespace StatiCassa
