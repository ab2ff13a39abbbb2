#pragma once

#include "protocol/service/attachments.h"
#include "protocol/service/entry_checks.h"
#include "protocol/service/page_images.h"

// The one save of entries. ControllaVoce and every question come first; a failure leaves no row and no file.
namespace Protocollo {

struct Salvataggio
{
    Regime regime;
    const cVekscan *immagini = nullptr;
    QByteArray scansione; // from the stamping device: it gets the new entry's number
    bool continua = false; // he goes on with the entry after its insertion: until its day is closed, that is no change
    bool attende = false; // a colleague who is just numbering his must not leave a run of entries half done
};

// A new entry, or the changes of one that the caller has locked. Afterwards the attachments are the saved entry's.
Chiave salvaVoce(const Sessione &sessione, const Voce &voce, cDocumento &documento, const Salvataggio &come);
// One entry for each party, or none at all; they have no attachments.
QList<Chiave> salvaVoceMultipla(const Sessione &sessione, const Voce &voce, const QList<Corrispondente> &parti,
                                const Regime &regime);

} // namespace Protocollo
