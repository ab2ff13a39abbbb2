#pragma once

#include "exchange/unload/columns.h"

// The columns that members and trainees have alike.
namespace Scarico {

Dati nominativo();
Dato sesso();
Dato codiceFiscale();
Dati email(bool seconda = false, bool regIndE = false);
Dati altriRecapiti(QStringView classe); // the last of them

// The titles of study in that table, d, with their codes, t.
Origine titoliIn(QStringView tabella);
QString tipoTitolo(); // of such a row: D, L, U...
Dato titoliConDettagli(const Origine &titoli, const QString &nomeTitolo);

Dato elencoTesserini(const Origine &tesserini);

} // namespace Scarico
