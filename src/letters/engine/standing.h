#pragma once

#include "platform/database/database.h"

// What single letters and merges both say of a person's standing.

QString professioneDi(const QString &settori); // "Dottore Commercialista"; empty when his sectors don't tell

// A trainee's present state, by the event that gave it.
struct StatoPraticante
{
    static StatoPraticante leggi(Database &db, int cdMatr);

    QString testo; // empty for an applicant
    QDate decorrenza = {};
    QDate delibera = {};
    std::optional<QDate> evento = {}; // its own day; nothing when the state has no event
};
