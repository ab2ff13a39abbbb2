#pragma once

#include "core/edition.h"

// How a person is addressed: by his honorary title, or else a member by that of his profession ("Ing.", "Dott.ssa") and
// anybody else as "Sig." or "Sig.ra". An expression over a table with cd_titolo, where 0 is no title, and cd_sesso.
QString sqlTitoloOnorifico(const Edizione &edizione, QStringView classe, QStringView persone);
// Of whoever of two joined tables is there, a member or an external person.
QString sqlTitoloInternoOEsterno(const Edizione &edizione, QStringView iscritti, QStringView esterni);
