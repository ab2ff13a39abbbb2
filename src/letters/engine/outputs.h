#pragma once

#include "protocol/automatic/outgoing_documents.h"

class QWidget;

// What becomes of finished documents instead of being shown.
struct UsciteDocumenti
{
    bool protocollo = false;
    QString comandoStampa = {}; // prints the file that stands for %%PathName%%; empty when nothing is to be printed
    QString TipoSpedizione = {}; // E e-mail, C certified, T both; empty when nothing is to be sent

    bool richiedonoPdf() const { return protocollo || !TipoSpedizione.isEmpty(); }
    bool nessuna() const { return !richiedonoPdf() && comandoStampa.isEmpty(); }
};

namespace Stampe {

// Protocol, printer and sending, in this order; only what was registered goes on from the first. After a registration
// the files are deleted: an entry has its own copy.
void inoltraDocumenti(const Sessione &sessione, Protocollo::DocumentiInUscita documenti, const UsciteDocumenti &uscite,
                      QWidget *padre);

// Of registered documents these take the stored copies. One without its files is left out, and the user is told.
void StampaAutomaticaPdf(const Sessione &sessione, const Protocollo::DocumentiInUscita &documenti, bool protocollati,
                         const QString &comando);
void PreparaInvioDocumenti(const Sessione &sessione, const Protocollo::DocumentiInUscita &documenti, bool protocollati,
                           QWidget *padre);

} // namespace Stampe
