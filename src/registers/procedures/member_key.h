#pragma once

#include "platform/database/database.h"

// The keys of ragioniere: an applicant has a negative one until he is registered. Call these inside the transaction
// that writes the key, so that nobody else draws the same.
namespace ChiaveMembro {

// A column that holds a member's key; where the table knows several classes of persons, with the condition for members.
struct Colonna
{
    QString tabella;
    QString colonna = u"cd_matr"_s;
    QString condizione = {};
};
extern const std::vector<Colonna> colonne;

// -1, -2 ... below every applicant, and positive above every member. A key that some table still names is skipped, or
// its new owner would inherit what a deleted person left behind.
int perRichiedente(Database &db);
int perIscritto(Database &db);

// The person's new key, in every table that holds the old one.
void cambia(Database &db, int vecchia, int nuova);

} // namespace ChiaveMembro
