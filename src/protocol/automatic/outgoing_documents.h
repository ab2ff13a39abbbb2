#pragma once

#include "protocol/service/parties.h"

namespace Protocollo {

struct DestinatarioDocumento
{
    Corrispondente chi{u"@"_s}; // "@" is nobody: one document holds many people
    QString nome = {};

    bool nessuno() const { return chi.tipo == u"@"; }
};

// A finished document on its way into the protocol, to the printer and to sending.
struct DocumentoDaProtocollare
{
    QString NomeStampa;
    QString FileDocumento;
    QList<DestinatarioDocumento> destinatari; // first the one it was written for
    QString TipoSpedizione = {}; // E e-mail, C certified, T both; empty when it is not to be sent
    QString IdOrigine = {}; // of a message: it is registered only once
    std::shared_ptr<const void> cartella = {}; // held until the document is through, also over night

    // What its entry says.
    int IdProtocollo = 0;
    QStringList AllegatiSalvati = {};
};

using DocumentiInUscita = std::vector<DocumentoDaProtocollare>;

} // namespace Protocollo
