#pragma once

#include "protocol/service/attachments.h"

// The sender of a registered message is told its number. No transaction may be open.
namespace Protocollo {

// Through the account of ProtocolloAccountNotifiche; of a certified message, to who wrote what the envelope carries.
void InviaNotifica(const Sessione &sessione, const QString &AllegatoEml, int IdProt, QDate dataprot);
// After the save of an incoming entry: asks for each message among its attachments. A failure is reported, and the
// entry stands.
void PreparaInviaNotifica(const Sessione &sessione, const cDocumento &documento);

} // namespace Protocollo
