#pragma once

#include "platform/documents/package.h"
#include "platform/documents/word_content.h"

#include <pugixml.hpp>

namespace Word {
struct FoglioEtichette;
}

// A Word document (.docx), filled in the file itself. Read a template once and copy it for every letter:
//
//   const DocumentoWord modello(percorso);
//   DocumentoWord lettera = modello;
//   lettera.imposta(lettera.campo(u"cognome"), u"Rossi"_s);
//   lettera.salva(destinazione);
class DocumentoWord
{
public:
    explicit DocumentoWord(const QString &percorso); // throws with the name of the file
    explicit DocumentoWord(const Word::Documento &contenuto); // a new one
    DocumentoWord(const DocumentoWord &altro);
    DocumentoWord(DocumentoWord &&altro) noexcept;
    ~DocumentoWord();

    // The form fields in document order, by position from 0.
    const QStringList &campi() const;
    int campo(QStringView nome) const; // the first of that name, without regard to case; -1 when there is none
    QString risultato(int campo) const;
    void imposta(int campo, const QString &valore);
    void aggiungiVoce(int campo, const QString &voce); // to a drop-down field, which shows its first one
    // Fields that show the day ("Data corrente"): Word renews them, in LibreOffice the template's old day would stay.
    void rinnovaDate(QDate oggi);
    // Text of the letter itself, in front of the field.
    void inserisciPrima(int campo, const QString &testo);

    // Only the form fields of a protected document can be changed.
    bool protetto() const { return m_protetto; }
    void proteggi();
    void sproteggi();

    // Bookmarks. Each line of a text becomes a paragraph that looks like the one of the bookmark.
    bool contieneSegnalibro(const QString &nome) const;
    void scriviAlSegnalibro(const QString &nome, const QString &testo);
    void scriviAlSegnalibro(const QString &nome, const std::vector<Word::Brano> &brani); // bold, underlined, with tabs
    // Behind a bookmark or a form field, which keeps what it holds, in normal weight unless a run is bold.
    // Nothing happens where there is none.
    enum Seguito { Subito, InFondoAlParagrafo };
    void scriviDopoSegnalibro(const QString &nome, const std::vector<Word::Brano> &brani, Seguito dove);
    // A table; its first row is the heading.
    void inserisciAlSegnalibro(const QString &nome, const std::vector<QStringList> &righe);
    void inserisciAlSegnalibro(const QString &nome, const DocumentoWord &altro);

    // Appends another document: on a new page with its own headings and page numbers, or right after the text.
    enum Inizio { NuovaPagina, DiSeguito };
    void accoda(const DocumentoWord &altro, Inizio inizio = NuovaPagina);

    // The document variables (fields DOCVARIABLE) of text, headings and footers become plain text; others stay.
    void impostaVariabili(const QHash<QString, QString> &valori);

    // Makes it a main document, which the user merges in his word processor. The data are a sheet of a workbook;
    // LibreOffice's data source is written beside it.
    enum Principale { Lettere, Etichette, Catalogo };
    void collega(const QString &fileDati, const QString &foglio, Principale tipo = Lettere);

    // Its text, which is one label, fills a whole sheet; every label after the first takes the next row of data.
    void affianca(const Word::FoglioEtichette &foglio);

    // A sheet of labels that don't say that they take the next row (LibreOffice drops the field NEXT): each cell or
    // text box with merge fields does.
    void separaEtichette();

    // Everything one can read in it, a line for each paragraph.
    QString testo() const;

    // As .dotx it opens as a new document without a name.
    void salva(const QString &percorso) const;
    // For LibreOffice to print or make a PDF of, unseen: without the marks of tracked changes.
    void salvaPerLaStampa(const QString &percorso) const;

private:
    friend class Innesto;
    friend class StampaUnione;
    struct Modulo;

    pugi::xml_node corpo() const;
    pugi::xml_node fondo() const { return m_documento.document_element().child("w:body"); }
    void riponi(); // all but its end
    void leggi();
    void disponiParti();
    Modulo &modulo() const;
    std::pair<pugi::xml_node, pugi::xml_node> estremi(int campo) const; // its first and last run
    QStringList testateCon(const QByteArray &campo) const; // the parts of headings and footers that hold such a field
    pugi::xml_node nuovaImpostazione(const char *nome); // in place of the one of that name
    void scollega();
    // Room between two paragraphs at a bookmark: blocks go in front of the one returned.
    pugi::xml_node apriVarco(const QString &nome);

    // A part beside the text (styles, settings) that is going to be changed.
    pugi::xml_document &apri(const QString &parte);
    Pacchetto pacchetto() const; // with the parts as they are now, the text excepted
    void aggiungiParte(const QString &parte, const QByteArray &contenuto, const QByteArray &tipo);
    // The key of the text's relation to another part or to an address; a new one when there is none.
    QByteArray relazione(const QByteArray &tipo, const QByteArray &meta, bool esterna);
    void iniziaSezione(pugi::xml_node sezione);

    Pacchetto m_pacchetto;
    QString m_parte; // where the text stands: word/document.xml
    // A merge goes on at its end. The letters before it wait in few bytes, until somebody asks for the whole text.
    pugi::xml_document m_documento;
    mutable std::vector<QByteArray> m_riposti;
    int m_accodati = 0;
    std::map<QString, pugi::xml_document> m_aperte;
    mutable std::shared_ptr<Modulo> m_modulo; // the form fields, once somebody asked for them
    bool m_protetto = false;

    // What other documents have brought along.
    std::map<QByteArray, QString> m_portate; // parts and styles: what they hold, how they are called here
    std::optional<std::set<std::pair<QByteArray, QByteArray>>> m_intestazioni; // headings that the sections have
    int m_disegni = 100000; // the last number given to a picture
};
