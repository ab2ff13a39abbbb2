#pragma once

#include "core/session.h"

namespace Etichette {

// The two files for the postal service that prints and posts the letters: the name with ".IND" and with ".HEA". Returns
// how many addresses they hold.
int scriviPostel(const Sessione &sessione, const QString &tipoPosta, const QString &nome);

} // namespace Etichette
