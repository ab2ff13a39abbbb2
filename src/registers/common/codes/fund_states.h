#pragma once

#include "core/edition.h"
#include "ui/lists.h"

// A member's state with the pension fund (iscr_eppi), as his record offers it. The same code means different things
// from edition to edition; one that keeps no states of its own has those of TESSAVORNE.
namespace StatiCassa {

const std::vector<VoceLista> &voci(const Edizione &edizione);
int nonIscritto(const Edizione &edizione);
bool conMatricola(const Edizione &edizione, int stato); // he has a number and a date of entry there

// What is known of him, over a row of ragioniere: what his record says, and as long as it names no state, what older
// columns hold. Their states are more than the record's; in words, see Stampe::statoCassa.
QString sqlStato(const Edizione &edizione); // the record's code
inline const QString sqlDal = u"COALESCE(dt_iscr_eppi, IIF(iscr_eppi IS NULL, dt_iscr_cassa_prev, NULL))"_s;
inline const QString sqlMatricola =
    u"COALESCE(NULLIF(matr_iscr_eppi, ''), IIF(iscr_eppi IS NULL, matr_iscr_cassa_prev, NULL))"_s;
QStringList vecchi(const Edizione &edizione); // by the codes of iscr_cassa_prev

} // namespace StatiCassa
