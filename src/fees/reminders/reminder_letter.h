#pragma once

#include "letters/engine/letter.h"
#include "registers/common/people/mailing_address.h"

// The reminder to one defaulter. Its kind is also the state that it leads to: 1 provisional, 2 definitive, 3 with a
// disciplinary measure.
namespace Quote {

struct Sollecito
{
    Lettera lettera;
    QString giaStampato; // what to say of an earlier one; else empty
    std::vector<Record> anni; // the row, once for each year that it asks for
};
// For a row of the defaulters' list. None when nothing is owed.
std::optional<Sollecito> StampaSollecito(const Sessione &sessione, const Record &moroso, int tipo);

// Where he gets his post; here a trainee's supervisor isn't named.
IndirizzoPostale LeggiRecapitoCorrispondenza(Database &db, const QString &classe, int chiave);

// Title, name and surname of an officer, by his column of the college's record; empty when the office is vacant.
QString LeggiConsigliere(Database &db, const QString &carica);

} // namespace Quote
