#pragma once

#include "mail/sending/message/draft.h"

// The attachments that are reports, run for each recipient.
namespace Spedizione {

// "DUV_C" or "DUV_P": the reports that suit the list. Refuses one of other or mixed classes.
QString tipoDeiReport(const Coda &coda);

// The files of one recipient's message, his PDFs made in the folder. Nothing when one is missing and the run goes on
// without him; a silent refusal when the user stops it.
std::optional<QStringList> allegatiPer(const Sessione &sessione, const Destinatario &destinatario,
                                       const QList<FileAllegato> &allegati, const QString &cartella);

// For those of the list who get a label: the letters that were made for them, opened as one PDF to print.
void apriLettereDelleEtichette(const Coda &coda);
// And their reports on paper.
void stampaAllegatiDelleEtichette(const Coda &coda, const QList<FileAllegato> &allegati);

} // namespace Spedizione
