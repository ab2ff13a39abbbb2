#pragma once

#include "letters/multiple/merge_rows.h"
#include "letters/multiple/merge_templates.h"
#include "platform/documents/word_document.h"
#include "protocol/automatic/outgoing_documents.h"

namespace StampeMultiple {

// One document for the whole lot; of a template for groups, one for each group.
std::vector<DocumentoWord> unisci(const Sessione &sessione, const Modello &modello, const Lotto &lotto);
// A PDF for each person where the template allows it, else one for nobody with all of them.
Protocollo::DocumentiInUscita unisciInPdf(const Sessione &sessione, const Modello &modello, const Lotto &lotto,
                                          bool ancheSuCarta = false);
void stampaSuCarta(const Sessione &sessione, const std::vector<DocumentoWord> &documenti); // the default printer's

// Writes the sheet of addresses into the temporary folder; returns its path.
QString foglioIndirizzi(const Sessione &sessione, const Lotto &lotto);

Protocollo::DestinatarioDocumento destinatarioDi(const QString &classe, const Record &persona);

} // namespace StampeMultiple
