#pragma once

#include "platform/database/database.h"
#include "ui/lists.h"

// What every window needs of a trainee. A candidate admitted directly to the exam has a negative key.
namespace Praticanti {

Record leggi(Database &db, int cdMatr); // his row of praticante; refuses when there is none
QString nominativo(const Record &praticante); // surname and name
QString sqlNominativo();

const std::vector<VoceLista> &statiCassa(); // iscr_cassa
std::vector<VoceLista> requisiti(Database &db); // for direct admission to the exam
QString nomeAttestato(int semestre);

} // namespace Praticanti
