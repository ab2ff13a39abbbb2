#pragma once

#include "fees/generation/yearly/run.h"
#include "platform/values/refusal.h"

namespace Quote {

// What a run would charge, and what the user must hear before it does.
struct Calcolo
{
    std::vector<Dovuta> annuali; // the whole fee of each subject
    QStringList ridotteSenzaImporto; // members passed over: they are marked for the reduced fee, and the set has none
    QStringList scoperti; // a message for each subject whom no detail row covers; he is passed over
    QStringList esclusi; // a line for each trainee who has finished
    QStringList sospesi; // passed over: nobody asks them for this year when their suspension is revoked

    QString tipoARuolo(Database &db) const; // the payment kind of who pays by roll; empty without any
};

// The members who have their due of the year: they got it when they were registered, or from the run of another
// register on which they were then.
QSet<int> giaAddebitati(Database &db, int anno);

// Several lack what their fee depends on. They may be too many for a message box.
struct Incompleti : Rifiuto
{
    using Rifiuto::Rifiuto;
};

// The fee of every member, trainee or company. Writes nothing; refuses when a subject lacks what his fee depends on.
Calcolo calcolaQuote(const Sessione &sessione, const Emissione &emissione);
// What it would charge these members, on whichever register they are; who lacks something is one of those not covered.
Calcolo calcolaQuote(const Sessione &sessione, const Emissione &emissione, const QSet<int> &iscritti);

} // namespace Quote
