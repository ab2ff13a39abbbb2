#pragma once

#include "core/session.h"
#include "platform/database/database.h"

// Somebody of an applicant's tax code whom the register already knows.
struct Omonimo
{
    // From his row, with the province of birth as provincia and his status as stato.
    Omonimo(const Record &persona, bool iscritto);

    bool iscritto; // now, and under the same name
    QString testo;
};

inline const QString giaIscritto = u"Il nominativo è attualmente iscritto nel registro!"_s;

// Refuses who is registered now; of anybody else the user decides whether he gets a second record.
void confermaNuovaAnagrafica(Dialogo &dialogo, const std::optional<Omonimo> &omonimo);
