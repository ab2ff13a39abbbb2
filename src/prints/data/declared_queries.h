#pragma once

#include "core/edition.h"
#include "prints/data/print_query.h"

// What a member has declared, as expressions over a row of ragioniere: one member's row costs one member's work. Null
// when he has declared nothing.
namespace Dichiarati {

QString attivitaPrevalente(); // SQLAttivitaPrevalente
QString attivitaSpecifica(); // the first one (SQLAttivitaSpecifiche)
QString occupazione(); // the preferred one (SQLOccupazioniDichiarate)
// All of them in one text, cut to 255 characters.
QString attivitaSpecifiche(); // CreaTmpAttivitaSpecifiche
QString occupazioni(QStringView separatore); // the preferred one first
QString titoliStudio(); // CreaTmpTitoliStudio
QString dateTitoliStudio();
QString datiProfessionali(); // not cut

} // namespace Dichiarati

namespace Stampe {

// The work table tmpOccupazioni: cd_matr and Occupazioni of those who have any.
void CreaTmpOccupazioni(Database &db, QStringView separatore);

// The words for a pension-fund code of a member's record.
QString posizioneCassa(const Edizione &edizione, QStringView codice);
// Those for his own state, over a row of ragioniere; of an older one as long as his record names none.
QString statoCassa(const Edizione &edizione);
// The same as a table StatiCassa, in the attached database of that name: LUMERADO and TESSAVORNE alone have it.
void CreaStatiCassa(Database &db, const Edizione &edizione, const QString &database = u"locale"_s);

} // namespace Stampe
