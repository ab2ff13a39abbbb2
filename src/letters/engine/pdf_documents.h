#pragma once

#include "core/temporary_files.h"
#include "platform/documents/libreoffice.h"
#include "platform/documents/word_document.h"
#include "protocol/automatic/outgoing_documents.h"

// Turns the letters of a run into PDF files of a folder of its own, many at a time: starting the word processor takes
// far longer than a letter. A run that is not concluded leaves nobody's letter behind.
class PdfInUscita
{
public:
    PdfInUscita();
    ~PdfInUscita() { scarta(m_documenti); }

    QString percorso(const QString &nome) const { return m_cartella->filePath(nome); }
    // The file is named after print and recipient: LetteraROSSIMARIO.pdf, a namesake's LetteraROSSIMARIO1.pdf.
    void CreaPdfDocumento(const DocumentoWord &documento, const Protocollo::DestinatarioDocumento &destinatario,
                          const QString &nomeStampa);
    void aggiungi(Protocollo::DocumentoDaProtocollare pronto);
    // Throws unless all of them are there.
    Protocollo::DocumentiInUscita concludi();

    static void scarta(const Protocollo::DocumentiInUscita &documenti); // deletes their files

private:
    void converti();

    const std::shared_ptr<CartellaProvvisoria> m_cartella;
    QTemporaryDir m_lavoro;
    std::vector<LibreOffice::Conversione> m_inAttesa;
    Protocollo::DocumentiInUscita m_documenti;
};
