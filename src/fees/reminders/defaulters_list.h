#pragma once

#include "prints/data/defaulters.h"

// The list of who owes what, and the reminder states that are recorded from it.
namespace Quote {

struct FiltriMorosi
{
    SceltaMorosi scelta;
    bool anniRaggruppati = false; // a row for each subject, not for each of his years
    std::optional<int> sollecito;
};

// Its rows hold classe, cd_matr, soggetto, status, debitore, anni, numero, sollecito, the amounts of the defaulters'
// query, and Scoperto and MoraScoperta: what is overdue and unpaid.
Condizione sqlMorosi(const Sessione &sessione, const FiltriMorosi &filtri);

// False when one of those rows of the list would now show other amounts, or would be listed no more.
bool importiAttuali(const Sessione &sessione, FiltriMorosi filtri, const std::vector<Record> &morosi);

// Of a row whose dues and payments don't agree; else empty.
QString avvertenza(const Record &moroso);
// An amount as the reminders' data have it: "€    70,00".
QString FormattaEuro(Euro importo);

// All dues of those subjects and years take the state, or none does. What is recorded after a letter doesn't take back
// a later one. Returns the states that the rows have then.
QList<int> AssegnaStatoSollecito(Database &db, const std::vector<Record> &morosi, int stato, bool dopoLettera);

} // namespace Quote
