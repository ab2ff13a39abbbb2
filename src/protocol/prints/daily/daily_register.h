#pragma once

#include "protocol/service/print_query.h"

// The daily registers: one PDF for each day on which the incoming and outgoing register moved, without gaps.
namespace Protocollo {

// Has the report printer show the register that ElaboraProt has prepared of these entries, with their first number, or
// write it to a path. It then checks the sequence and the count of the changes, and leaves no PDF when they are wrong.
void StampaProtGG(const Sessione &sessione, const VociDaStampare &voci, int primo, int modifiche = 0,
                  const QString &pdf = {});

// Checks the day that is next, asks, and produces its register; or only shows it. "ultimo" is the newest register's day
// as the user has seen it, invalid without one. Returns the day.
QDate ElaboraRGP(const Sessione &sessione, QDate ultimo, bool soloStampa);

// The PDF of a row of prot_rgp.
QString fileRegistro(const Sessione &sessione, const Record &registro);
// The day of the oldest one that was not sent to preservation; invalid when all were.
QDate primoDaInviare(Database &db);

} // namespace Protocollo
