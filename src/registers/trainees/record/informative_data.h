#pragma once

#include "platform/database/table_rows.h"

// Free classifications of trainees, from a code table of bases and their details.
namespace DatiInformativi {

RigheTabella basi();
RigheTabella dettagli(int base);
bool haDettagli(Database &db, int base);
bool inUso(Database &db, const Record &dettaglio);

// Queries. "dext" is "base - detail"; "voce" names an entry for the two functions below.
Condizione voci();
Condizione diPraticante(int cdMatr);

void aggiungi(Database &db, int cdMatr, qint64 voce, const QVariant &nota); // nothing when he has it
void elimina(Database &db, int cdMatr, qint64 voce);

} // namespace DatiInformativi
