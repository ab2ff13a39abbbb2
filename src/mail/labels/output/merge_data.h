#pragma once

#include "core/session.h"
#include "platform/documents/word_document.h"

namespace Etichette {

// The rows of a merge. In the work folder they are a text with tabs and, for a main document, a workbook.
// Each run has files of its own, so that no document ever shows the people of another.
class OrigineDati
{
public:
    OrigineDati(const Sessione &sessione, const QString &nome, QStringList colonne, std::vector<QStringList> righe);

    DocumentoWord unisci(const DocumentoWord &principale, DocumentoWord::Inizio inizio) const;
    // The user merges it himself. The labels of one sheet share a row of the workbook.
    DocumentoWord collega(DocumentoWord principale, DocumentoWord::Principale tipo, int perFoglio = 1) const;

private:
    const QStringList m_colonne;
    const std::vector<QStringList> m_righe;
    QString m_percorso; // without its extension
};

} // namespace Etichette
