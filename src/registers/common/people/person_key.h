#pragma once

#include "platform/database/database.h"

// The record keys of every class of persons. An applicant has a negative one until he is registered. Call these inside
// the transaction that writes the key, so that nobody else draws the same.
namespace ChiavePersona {

// A column that holds the key of a class; where the table knows several classes, with the condition for this one.
struct Colonna
{
    QString tabella;
    QString colonna = u"cd_matr"_s;
    QString condizione = {};
};
std::vector<Colonna> colonne(QStringView classe);

// The next above everybody; -1, -2 ... below every applicant that there ever was: a window or a letter that waits may
// still hold the key of one who has been registered since. A key that some table still names is skipped, or its new
// owner would inherit what a deleted person left behind.
int nuova(Database &db, QStringView classe);
int perRichiedente(Database &db, QStringView classe);

// Deletes him and the rows that are his, but none of somebody else's that names him.
void elimina(Database &db, QStringView classe, int chiave);

// The person's new key, in every table that holds the old one.
void cambia(Database &db, QStringView classe, int vecchia, int nuova);

} // namespace ChiavePersona
