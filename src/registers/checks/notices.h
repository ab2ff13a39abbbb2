#pragma once

#include "letters/engine/letters.h"
#include "registers/checks/checks.h"

// The letter that asks a body to confirm a document.
namespace Autocert {

// For the people of these checks, who all name the same body.
Lettera notificaCumulativa(const Sessione &sessione, const Registro &registro, int documento,
                           const std::vector<Record> &controlli, const QString &protocollo, std::optional<Firma> firma);
Lettera notificaSingola(const Sessione &sessione, const Registro &registro, int documento, const Record &controllo,
                        std::optional<Firma> firma);

} // namespace Autocert
