#pragma once

#include "core/edition.h"

class Database;

// The register that an office begins with, in a folder that is made when missing, with the database of sent mail beside
// it. It has no user and no city yet: the first start asks for them. Throws when the file is there already.
void creaRegistroVuoto(const QString &percorso, const Edizione &edizione);

// Puts the usual lines on the ID cards, which the code rows leave blank beside the photo.
void disegnaTesserini(Database &db);
