#pragma once

#include "fees/files/flows/flow_row.h"

namespace Quote {

// It begins like the tax agency's flow.
bool VerificaFileF24(const QString &percorso);

// The payments of a file in their order. A field that can't be converted, or a tax code of the wrong form, refuses the
// whole file; so does the user, when he hears that an F24 flow has been recorded before.
std::vector<RigaFlusso> leggiFlusso(const Sessione &sessione, TracciatoFlusso tracciato, const QString &percorso);

} // namespace Quote
