#pragma once

#include "core/session.h"

// The tax collector of the college's province.
namespace Quote {

// As it is shown; what the tables lack is empty.
struct Esattoria
{
    QString concessione, nome, indirizzo, cap, luogo, provincia;
    QString aliquota, minimo, massimo; // what it keeps of a roll
    QString codiceProvincia, codiceEsattoria; // of the college's city

    static Esattoria leggi(const Sessione &sessione);
};

// The registered members or trainees with what the collector makes of their municipalities: a known name is left out,
// unless all of the person's are known. A row holds key, kind, name, taxpayer code, province code, two empty cells and
// where the tax bill goes; then office and its province, residence, and its province or domicile and its province.
QList<QVariantList> controllaComuniIscritti(const Sessione &sessione);
QList<QVariantList> controllaComuniPraticanti(Database &db);

} // namespace Quote
