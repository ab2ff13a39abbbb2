#pragma once

#include "platform/documents/libreoffice.h"
#include "platform/documents/word_document.h"
#include "protocol/automatic/outgoing_documents.h"

// Turns the letters of a run into PDF files of the temporary folder, many at a time: starting the word processor takes
// far longer than a letter.
class PdfInUscita
{
public:
    // The file is named after print and recipient: LetteraROSSIMARIO.pdf, a namesake's LetteraROSSIMARIO1.pdf.
    void CreaPdfDocumento(const DocumentoWord &documento, const Protocollo::DestinatarioDocumento &destinatario,
                          const QString &nomeStampa);
    // Throws unless all of them are there.
    Protocollo::DocumentiInUscita concludi();

private:
    void converti();

    QTemporaryDir m_lavoro;
    std::vector<LibreOffice::Conversione> m_inAttesa;
    Protocollo::DocumentiInUscita m_documenti;
};
