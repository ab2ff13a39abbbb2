#pragma once

#include "fees/generation/late_fees/late_fees.h"

// Late fees as the sheet "More" of a workbook.
namespace Quote {

// How each one of a new run came about, with the member's mailing address.
void esportaDettagliMore(Database &db, const RichiestaMore &richiesta, const std::vector<Mora> &more,
                         const QString &percorso);
// Those of a stored run.
void esportaMore(Database &db, int idMora, const QString &percorso);

} // namespace Quote
