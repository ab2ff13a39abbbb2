#pragma once

#include "protocol/automatic/outgoing_documents.h"

class QWidget;

namespace Protocollo {

void esigiDirittoDiProtocollare(const Sessione &sessione);

// An outgoing entry for each document: the user completes the first, the others follow its model. Each document gets
// its number, its stored files and the recipients that he has added. Stopped half way, he is asked whether to go on
// with the rest. False when none was registered; he has been told why.
bool ProtocollazioneAutomatica(const Sessione &sessione, DocumentiInUscita &documenti, QWidget *padre);

// The same for the messages that wait in Scan/DaProtocollare; the name of each holds the key of its correspondent.
void protocollaCartellaMessaggi(const Sessione &sessione, QWidget *padre);

} // namespace Protocollo
