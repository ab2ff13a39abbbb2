#pragma once

#include "core/session.h"
#include "exchange/unload/columns.h"

// The columns that members and trainees have alike.
namespace Scarico {

// For poi(): an empty text in the place of Null.
inline QVariant maiNullo(int, const QVariant &letto)
{
    return letto.isNull() ? u""_s : letto;
}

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
