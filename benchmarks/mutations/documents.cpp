// Templates, notes and PDF files.
#include "platform/documents/mail_merge.h"
#include "platform/documents/sample_documents.h"
#include "platform/documents/template_text.h"
#include "platform/documents/word_labels.h"
#include "platform/pdf/pdf_stamp.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "reader.h"
#include "registers/discipline/notes/rtf.h"

namespace {

// The reader gets two Word packages: one built from a small text template, one put together from
// raw paragraphs for list numbering and nested fields. Seme::daPacchetto takes both apart, so that
// damage can fall on the parts inside and not only on the zip.
Semi semiModello(const Sessione &)
{
    const QString sorgente = fileDiLavoro(u"modello.txt"_s);
    const QString modello = fileDiLavoro(u"modello.docx"_s);
    // compila relies on names used here: the variable Ente, the columns Cognome and Presso, the
    // field sede with its choice seconda, and the bookmark partenza. Change them in both places,
    // or those steps have nothing to work on.
    scriviFile(sorgente,
               "@testata\n{$Ente} «Cognome»\n@piede\n<pagina>\n@testo\n"
               "{cogno} {luogo=in sede} {sede: prima; seconda} {urgente?}\n{#partenza}\n"
               "<b>«Cognome»</b> «Presso \\b \"c/o \"» <prossimo>\n@tabella 45 121 bordi\n| {nome} | «Presso» |\n");
    DocumentoWord(leggiModello(sorgente)).salva(modello);

    using namespace Campione;
    const QTemporaryDir cartella;
    const QByteArray inElenco =
        R"(<w:pStyle w:val="Normal"/><w:numPr><w:ilvl w:val="0"/><w:numId w:val="1"/></w:numPr>)";
    const QByteArray corpo =
        paragrafo(campo("nome"), inElenco) + paragrafo(campoUnione(R"(IF MERGEFIELD Presso >= 2 "a" "b")"));
    return {Seme::daPacchetto(modello),
            Seme::daPacchetto(salva(cartella, u"elenco.docx"_s, corpo, paragrafo(campoUnione("MERGEFIELD Presso"))))};
}

void compila(const Sessione &, const QString &file)
{
    DocumentoWord modello(file);
    modello.impostaVariabili({{u"Ente"_s, u"Ordine"_s}});
    const std::vector<QStringList> righe{{u"Rossi"_s, u"Studio"_s}, {u"Bianchi"_s, {}}, {u"Verdi"_s, {}}};
    // A copy is filled in, since the template with its open fields is still needed for the
    // insertion, the merge and the labels.
    DocumentoWord lettera = modello;
    for (int campo = 0; campo < lettera.campi().size(); ++campo)
        lettera.imposta(campo,
                        lettera.campi()[campo] == u"sede" ? u"seconda"_s : lettera.risultato(campo) + u"\nvalore"_s);
    // Damage may have taken the bookmark away, and that alone is no fault.
    if (lettera.contieneSegnalibro(u"partenza"_s)) {
        lettera.scriviDopoSegnalibro(u"partenza"_s, {{u"dopo"_s}}, DocumentoWord::InFondoAlParagrafo);
        lettera.inserisciAlSegnalibro(u"partenza"_s, modello);
    }
    lettera.accoda(StampaUnione(modello, {u"Cognome"_s, u"Presso"_s}).unisci(righe));
    // The joined document is thrown away; it only matters that appending to an empty one gets
    // through.
    DocumentoWord(Word::Documento()).accoda(lettera);
    lettera.proteggi();
    lettera.testo();
    lettera.salva(fileDiLavoro(u"lettera.docx"_s));
    modello.affianca({.etichetta = {70, 36}, .passo = {70, 36}, .colonne = 2});
    modello.collega(fileDiLavoro(u"dati.xlsx"_s), u"Dati"_s, DocumentoWord::Etichette);
}

const LettoreDiFile modello({u"modello.docx"_s, semiModello, compila});

const LettoreDiFile nota(
    {u"nota.rtf"_s,
     [](const Sessione &) {
         return Semi{R"({\rtf1\ansi\deff0{\fonttbl{\f0\fswiss Arial;}{\f1 Symbol;}}{\colortbl;\red255\green0\blue9;})"
                     R"({\*\generator x;}\pard\qc\f0\fs24\cf1\b Cos\'ec\b0 \uc1\u8364?\tab\i a\line b\par)"
                     R"(\pard{\pntext\f1\'b7\tab}{\*\pn\pnlvlblt}uno\par{\listtext 2.\tab}\ls1 due\par)"
                     R"(\trowd a\cell b\row{\pict\bin4 abcd}\plain\ul\{fine\}\par})"};
     },
     [](const Sessione &, const QString &file) {
         QTextDocument letto;
         const Rtf::Lettura lettura = Rtf::leggi(daAnsi(leggiFile(file)), letto);
         QTextDocument riletto;
         // What we write must read back whole even when the note came in damaged, so this comes
         // before the refusal below.
         pretendi(Rtf::leggi(Rtf::scrivi(letto), riletto) == Rtf::Lettura::Intera, "la nota salvata è danneggiata");
         esigi(lettura != Rtf::Lettura::Danneggiata, u"La nota è danneggiata."_s);
     }});

// The table of offsets is computed after the objects have been damaged, so it still leads a reader
// to each of them. The header takes 9 bytes, so object 1 is entered as 0000000009. The first
// object must be the catalog, because the trailer names 1 0 R as root.
QByteArray pdfCon(const QByteArrayList &oggetti)
{
    QByteArray file = "%PDF-1.4\n";
    const QByteArray quanti = QByteArray::number(oggetti.size() + 1);
    QByteArray indice = "xref\n0 " + quanti + "\n0000000000 65535 f \n";
    for (qsizetype i = 0; i < oggetti.size(); ++i) {
        // The offset must be taken before the object is appended. An entry is exactly 20 bytes
        // long, hence the blank before the newline.
        indice += QByteArray::number(file.size()).rightJustified(10, '0') + " 00000 n \n";
        file += QByteArray::number(i + 1) + " 0 obj\n" + oggetti[i] + "\nendobj\n";
    }
    return file + indice + "trailer\n<< /Root 1 0 R /Size " + quanti + " >>\nstartxref\n"
           + QByteArray::number(file.size()) + "\n%%EOF\n";
}

Semi semiPdf(const Sessione &)
{
    // The place in the list is the object's number, so a new object goes at the end or the
    // references shift. The stream's length of 13 is its one line of drawing plus the newline.
    return {Seme(
        {"<< /Type /Catalog /Pages 2 0 R /AcroForm << /Fields [ 6 0 R ] >> >>",
         "<< /Type /Pages /Kids [ 3 0 R 4 0 R ] /Count 2 /MediaBox [ 0 0 595 842 ] /Resources << /Font << >> >> >>",
         "<< /Type /Page /Parent 2 0 R /Contents 5 0 R /Rotate 90 /Annots [ 6 0 R 7 0 R ] >>",
         "<< /Type /Page /Parent 2 0 R /Contents [ 5 0 R ] /CropBox [ 10 10 300.5 400 ] >>",
         "<< /Length 13 >>\nstream\n0 0 9 9 re f\n\nendstream",
         "<< /Subtype /Widget /FT /Sig /T (firma) /Rect [ 0 0 9 9 ] /P 3 0 R >>",
         "<< /Subtype /FreeText /T (Protocollo) /Rect [ 0 0 9 9 ] >>"},
        pdfCon)};
}

const LettoreDiFile
    pdf({u"documento.pdf"_s, semiPdf, [](const Sessione &, const QString &file) {
             const Pdf::Timbro timbro{u"Prot.  0000001 del 16/03/2026"_s, Pdf::Posizione::DxCentrato, 8, true};
             const QByteArray timbrato = Pdf::timbra(leggiFile(file), timbro);
             try {
                 // The first stamp may refuse a damaged file, and the refusal passes through. If
                 // the second one refuses, it is our own output that can't be read, which is a
                 // fault.
                 Pdf::timbra(timbrato, timbro);
             } catch (const Errore &) {
                 pretendi(false, "il timbro ha danneggiato il file");
             }
             Pdf::annota(leggiFile(file), {u"Protocollo"_s, u"uno\ndue"_s});
         }});

} // namespace
