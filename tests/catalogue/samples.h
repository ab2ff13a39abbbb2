#pragma once

#include "core/edition.h"

// The sample register of every edition, made once for all windows; and beside each a copy as untidy as years of use
// leave one: with Nulls, with left-over values, or with codes that no table knows, by turns.
namespace Campioni {

std::vector<Edizione> edizioni(); // all, or those that EDIZIONI names
void crea(const QString &cartella);
QString percorso(const QString &cartella, const QString &edizione, bool inDisordine = false);

} // namespace Campioni
