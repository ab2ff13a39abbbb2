#pragma once

#include "platform/documents/word_document.h"

#include <span>

// Letters from a main document and rows of data: every merge field («Cognome») takes the value of its column.
// Conditions (IF) on merge fields are worked out. Blanks and punctuation beside an empty value fall out, and so do
// lines of an address that stay empty.
class StampaUnione
{
public:
    // Columns are found as Word does: without regard to case, "Ravi/Elenco" also as Ravi_Elenco.
    StampaUnione(const DocumentoWord &principale, const QStringList &colonne);

    // For a document that the user merges himself: what its conditions show becomes a column of the data, since
    // LibreOffice forgets the conditions of every document that it opens.
    static void condizioniInColonne(DocumentoWord &principale, QStringList &colonne, std::vector<QStringList> &righe);

    // One letter for one row.
    DocumentoWord lettera(const QStringList &riga) const;
    // All rows in one document: letters on pages of their own, or a catalogue, one after the other. Where the main
    // document says so (the field NEXT), several rows share a copy of it, as on a sheet of labels.
    DocumentoWord unisci(std::span<const QStringList> righe,
                         DocumentoWord::Inizio inizio = DocumentoWord::NuovaPagina) const;

private:
    // Fills a copy of the main document and drops the rows that it used.
    DocumentoWord compila(std::span<const QStringList> &righe) const;
    void compila(pugi::xml_node testo, std::span<const QStringList> &righe) const;
    QString dato(const QString &colonna, std::span<const QStringList> righe) const;

    DocumentoWord m_principale;
    QHash<QString, qsizetype> m_colonne;
    QStringList m_testate; // headings and footers with merge fields
};
