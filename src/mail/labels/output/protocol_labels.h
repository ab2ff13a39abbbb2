#pragma once

#include "mail/labels/formats.h"
#include "platform/documents/word_document.h"
#include "protocol/service/print_query.h"

// The labels that are stuck on the papers of the protocol.
namespace Etichette {

DocumentoWord UnioneEtichetteProtocollo(const Sessione &sessione, const Protocollo::EtichetteProtocollo &richiesta,
                                        const FormatoFoglio &formato);

// Without a look at them; on the default printer unless another is named.
void stampaSubito(const Sessione &sessione, const DocumentoWord &etichette, const QString &stampante);

} // namespace Etichette
