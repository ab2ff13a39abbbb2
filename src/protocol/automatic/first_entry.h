#pragma once

#include "protocol/service/entry.h"

namespace Protocollo {

// The entry that the user completes for the first document of a run. The entry window leaves here what he has saved.
struct PrimaVoce
{
    Voce voce;
    std::vector<std::pair<QString, QByteArray>> allegati; // by name, as they were before they got the entry's stamp
    bool presentata = false; // the window did not decline

    bool salvata() const { return voce.chiave.numero > 0; }
};

} // namespace Protocollo
