#pragma once

#include "ui/grid.h"

// Columns of the register search that come from other tables. They are read member by member, as their rows come into
// sight.
namespace ColonneAggiunte {

// Fills the columns "AR_...": the member's mailing address, else his first other address.
void altroRecapito(Database &db, std::vector<ColonnaGriglia> &colonne);
// What the members declared to the authorities in that year: a column for each item, and one, hidden, for its note.
std::vector<ColonnaGriglia> autocertificazione(Database &db, int anno);
// The note columns that hold something for one of these members.
QStringList noteUsate(Database &db, int anno, const QVariantList &membri);
// The elections that the members stood for or served in.
std::vector<ColonnaGriglia> elezioni(Database &db);

// The self-certifications on file, latest first.
std::vector<int> anniAutocertificazione(Database &db);

} // namespace ColonneAggiunte
