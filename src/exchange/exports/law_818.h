#pragma once

#include "core/session.h"

// The yearly lists of the members who hold a code under the fire-prevention law.
namespace Legge818 {

enum class Elenco { NuoviInserimenti, Variazioni };

void esigiAnno(int anno);
// Returns how many lines of members it wrote. A year without any is refused, and the file stays as it is.
int esporta(const Sessione &sessione, Elenco elenco, int anno, const QString &percorso);

} // namespace Legge818
