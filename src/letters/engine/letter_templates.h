#pragma once

#include "core/session.h"
#include "platform/documents/word_document.h"

// Letter templates go by the names they have always had: "LA_Sollecito.doc" is LA_Sollecito.docx, in the print folder,
// else beside the database, else among those that the program brings along. An office that still has the .doc keeps it:
// it is converted once, into LA_Sollecito.doc.docx beside it, and again whenever somebody has changed it.
namespace ModelliLettera {

// The names between prefix and extension, each once: the print folder's first.
QStringList elenco(const Sessione &sessione, const QString &prefisso);
bool esiste(const Sessione &sessione, const QString &nome);

// The file to fill. Throws with the template's name when there is none.
QString trova(const Sessione &sessione, const QString &nome);
// The same, read, and with the order's letterhead filled in.
DocumentoWord apri(const Sessione &sessione, const QString &nome);
// ... for a file that the user has picked, wherever it lies.
DocumentoWord apriFile(const Sessione &sessione, const QString &percorso);

} // namespace ModelliLettera
