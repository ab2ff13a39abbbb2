#pragma once

#include "platform/database/table_rows.h"

// Free classifications of trainees, from a code table of bases and their details.
namespace DatiInformativi {

RigheTabella basi();
RigheTabella dettagli(int base);
bool haDettagli(Database &db, int base);
bool inUso(Database &db, const Record &dettaglio);

// Queries. "dext" is "base - detail"; "voce" names an entry.
Condizione voci();
Condizione diPraticante(int cdMatr);

// Nothing when he has it; refuses an entry that has changed.
void aggiungi(Database &db, int cdMatr, const QString &voce, const QVariant &nota);
void elimina(Database &db, int cdMatr, const Record &suo); // a row of the second query

} // namespace DatiInformativi
