#pragma once

#include "platform/database/database.h"

// What single letters and merges both say of a person's standing.

QString professioneDi(const QString &settori); // "Dottore Commercialista"; empty when his sectors don't tell

// Where he moves to by his latest application for a transfer that was not refused; null when he has none.
QString provinciaDiTrasferimento(Database &db, int cdMatr, bool elencoSpeciale);

// A trainee's present state, by the event that gave it.
struct StatoPraticante
{
    static StatoPraticante leggi(Database &db, int cdMatr);

    QString testo; // empty for an applicant
    QDate decorrenza = {};
    QDate delibera = {};
    std::optional<QDate> evento = {}; // its own day; nothing when the state has no event
};
