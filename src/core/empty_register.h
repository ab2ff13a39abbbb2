#pragma once

#include "core/edition.h"

// The register that an office begins with, in a folder that is made when missing, with the database of sent mail beside
// it. It has no user and no city yet: the first start asks for them. Throws when the file is there already.
void creaRegistroVuoto(const QString &percorso, const Edizione &edizione);
