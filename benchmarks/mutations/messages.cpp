// What reaches the protocol: mail, invoices, descriptors of other programs.
#include "platform/mail/html.h"
#include "platform/mail/html_body.h"
#include "platform/values/files.h"
#include "protocol/entries/intake/intake.h"
#include "protocol/service/invoice_view.h"
#include "reader.h"
#include "support/sample_msg.h"

namespace {

using Posta::Messaggio;

// An attachment's name comes from outside and must be usable as a single file name. The empty
// name, the two folder names, a slash and a zero character would each lead elsewhere or cut the
// name short.
void pretendiNome(const QString &nome)
{
    pretendi(!nome.isEmpty() && nome != u"." && nome != u".." && !nome.contains(u'/') && !nome.contains(QChar(0)),
             "il nome di un allegato non è un nome di file");
}

void acquisisci(const Sessione &sessione, const QString &file)
{
    // The size of the file picks the direction, so both are tried and a kept file takes the same
    // way again: 101 bytes give IN, 100 give OUT.
    const Protocollo::Voce vuota{.chiave = {.tipo = QFileInfo(file).size() % 2 ? u"IN"_s : u"OUT"_s}};
    // The loop keeps the temporary object alive because allegati is a data member of it. With a
    // function that returns a reference, the object could be gone before the first turn.
    for (const auto &[nome, contenuto] : Protocollo::AcquisisciFile(sessione, vuota, file).allegati)
        pretendiNome(nome);
}

// Registered, shown, sent on.
void usaMessaggio(const Sessione &sessione, const QString &file)
{
    acquisisci(sessione, file);
    // From here on the message is handled as mail source, whichever of the two formats the file
    // had.
    const QByteArray eml = Protocollo::emlDelFile(file);
    const Messaggio busta = Messaggio::leggi(eml);
    busta.eml(Messaggio::Bozza);
    Posta::cambiaHtml(eml, [](const QString &html) { return u"<p>Prot. 1</p>"_s + html; });
    // A certified envelope gives way to the message it carries; ordinary mail stands for itself.
    const Messaggio messaggio = busta.messaggioCertificato().value_or(busta);
    messaggio.testoSemplice();
    // For ordinary mail both are the same message, so its attachments are merely checked twice.
    for (const Posta::Allegato &allegato : busta.allegati + messaggio.allegati + messaggio.immagini)
        pretendiNome(allegato.nomeFile());
}

// Three multiparts lie one within the other: mixed holds alternative, which holds related. The
// address lines have a quoted comma and a named group, the picture is tied to the page by its
// Content-ID, and the attachment's name comes in two pieces, the first percent-encoded. semiEml
// wraps this letter and semiMsg borrows its headers, so a change here reaches them too.
const QByteArray lettera =
    "From: =?iso-8859-1?Q?Niccol=F2?= <n@pec.esempio.it>\nTo: \"Ordine, BO\" <o@esempio.it>, Tutti: a@b.it, c@d.it;\n"
    "Cc: u@esempio.it\nSubject: =?utf-8?B?Tm92aXTDoA==?=\nDate: Fri, 13 Mar 2026 09:05:00 +0100\n"
    "Message-ID: <1@esempio.it>\nDisposition-Notification-To: n@esempio.it\nMIME-Version: 1.0\n"
    "Content-Type: multipart/mixed; boundary=m\n\n"
    "--m\nContent-Type: multipart/alternative; boundary=a\n\n"
    "--a\nContent-Type: text/plain; charset=windows-1252\nContent-Transfer-Encoding: quoted-printable\n\nCos=EC\n"
    "--a\nContent-Type: multipart/related; boundary=r\n\n"
    "--r\nContent-Type: text/html; charset=utf-8\n\n"
    "<html><body><table><tr><td colspan=2 rowspan=1><b>Così</b><ol start=3><li>&#8364;</ol></td></tr></table>"
    "<img src=\"cid:f\" width=10></body></html>\n"
    "--r\nContent-Type: image/png; name=f.png\nContent-ID: <f>\nContent-Transfer-Encoding: base64\n\niVBORw0KGgo=\n"
    "--r--\n--a--\n"
    "--m\nContent-Type: application/pdf\nContent-Disposition: attachment; filename*0*=utf-8''d%C3%A0; filename*1=.pdf\n"
    "Content-Transfer-Encoding: base64\n\nJVBERg==\n--m--\n";

Semi semiEml(const Sessione &)
{
    // The letter travels as an attached message inside a signed envelope. It has to end with a
    // newline, or the boundary --b-- after it would not begin a line and would not count as one.
    const QByteArray certificata =
        "From: posta-certificata@pec.esempio.it\nSubject: POSTA CERTIFICATA\nX-Trasporto: posta-certificata\n"
        "Content-Type: multipart/signed; protocol=\"application/pkcs7-signature\"; boundary=s\n\n"
        "--s\nContent-Type: multipart/mixed; boundary=b\n\n--b\nContent-Type: text/plain\n\nMessaggio\n"
        "--b\nContent-Type: message/rfc822; name=postacert.eml\n\n"
        + lettera + "--b--\n--s\nContent-Type: application/pkcs7-signature; name=smime.p7s\n\nMIIB\n--s--\n";
    // The third seed leaves cells, rows and list items unclosed, as HTML allows, so the reader
    // must work out where they end.
    return {lettera, certificata,
            "From: a@esempio.it\nContent-Type: text/html\n\n<div><table border=1><tr><td colspan=2>1<td rowspan=2>2"
            "<tr><td><ul><li><font size=3>3</font></ul></table><p style='margin:2px;font-size:9pt'>4</div>\n"};
}

// Builds the container around seven pieces, taken by position: headers, compressed RTF,
// properties, attachment name, inner HTML, subject and recipient's address. semiMsg must list them
// in this order. As the container is built after the damage, a changed length in a piece doesn't
// upset its structure.
QByteArray msgCon(const QByteArrayList &dati)
{
    using namespace MsgProva;
    const std::vector<Nodo> allegato{{"__substg1.0_3707001E", dati[3]}, {"__substg1.0_37010102", "%PDF"}};
    // The content of this attachment is not a stream of bytes but a nested message with streams of
    // its own. It reuses the outer headers, so damage to them shows up at both levels.
    const std::vector<Nodo> interno{
        testo("3001", u"postacert"_s),
        {"__substg1.0_3701000D", {}, {{"__substg1.0_10130102", dati[4]}, {"__substg1.0_007D001E", dati[0]}}}};
    return msgDi({testo("001A", u"IPM.Note"_s),
                  {"__substg1.0_007D001E", dati[0]},
                  {"__substg1.0_10090102", dati[1]},
                  {"__properties_version1.0", dati[2]},
                  {"__substg1.0_0037001F", dati[5]},
                  {"__recip_version1.0_#00000000", {}, {{"__substg1.0_3003001E", dati[6]}, numero(8, 0x0C150003, 1)}},
                  {"__attach_version1.0_#00000000", {}, allegato},
                  {"__attach_version1.0_#00000001", {}, interno}});
}

Semi semiMsg(const Sessione &)
{
    // HTML wrapped in RTF: the htmltag group holds an original tag, while what stands between
    // \htmlrtf and \htmlrtf0 is for RTF readers only. Here that stretch opens a brace which is
    // closed after it, so a reader must drop the text and still count the brace.
    const QByteArray rtf =
        R"(\fromhtml1{\fonttbl{\f0 Arial;}}{\*\htmltag84 <b>}\htmlrtf {\b x\htmlrtf0 Cos\'ec \uc1\u8364?}})";
    // Only the headers before MIME-Version are taken from the letter; its multipart body would
    // contradict the content held in the other streams.
    return {Seme({lettera.left(lettera.indexOf("MIME")), MsgProva::rtfCompresso(rtf),
                  MsgProva::numero(32, 0x00390040, 134'178'000'000'000'000).dati, "domanda 2026.pdf", "<p>Dentro 1</p>",
                  MsgProva::testo("0037", u"Novità del 2026"_s).dati, "ordine@esempio.it"},
                 msgCon)};
}

const LettoreDiFile eml({u"messaggio.eml"_s, semiEml, usaMessaggio});
const LettoreDiFile msg({u"messaggio.msg"_s, semiMsg, usaMessaggio});

const LettoreDiFile pagina(
    {u"pagina.htm"_s,
     [](const Sessione &) {
         // The byte EC alone is not valid UTF-8, so the accent comes out right only if the charset
         // in the meta tag is heeded. The pictures are a plain name, a percent-encoded one and a
         // web address.
         return Semi{"<html><head><meta charset=\"windows-1252\"></head><body background='a.png'>Cos\xEC"
                     "<img alt=\"1\" src=\"foto%201.png\"><img src=https://esempio.it/b.png></body></html>"};
     },
     [](const Sessione &, const QString &file) { Messaggio{.html = Posta::leggiPagina(file)}.testoSemplice(); }});

Semi semiFattura(const Sessione &)
{
    // Seller and customer share this block, so each of its tags occurs twice and must be looked up
    // under the right parent.
    const QByteArray parte =
        "<DatiAnagrafici><IdFiscaleIVA><IdCodice>01234567890</IdCodice></IdFiscaleIVA><CodiceFiscale>01234567890"
        "</CodiceFiscale><Anagrafica><Denominazione>Società</Denominazione></Anagrafica></DatiAnagrafici>"
        "<Sede><Indirizzo>Via Roma "
        "1</Indirizzo><CAP>40100</CAP></Sede><Contatti><Email>a@esempio.it</Email></Contatti>";
    // The attachment's name has a slash in it on purpose: the undamaged invoice already fails in
    // pretendiNome if the name is taken as it is.
    return {QByteArray(
        "<?xml version='1.0' encoding='UTF-8'?><p:FatturaElettronica xmlns:p='urn:fatture'><FatturaElettronicaHeader>"
        "<DatiTrasmissione><FormatoTrasmissione>FPA12</FormatoTrasmissione></DatiTrasmissione><CedentePrestatore>"
        + parte + "</CedentePrestatore><CessionarioCommittente>" + parte
        + "</CessionarioCommittente></FatturaElettronicaHeader><FatturaElettronicaBody><DatiGenerali>"
          "<DatiGeneraliDocumento><TipoDocumento>TD01</TipoDocumento><Data>2026-03-05</Data><Numero>7</Numero>"
          "</DatiGeneraliDocumento></DatiGenerali><DatiBeniServizi><DettaglioLinee><PrezzoTotale>12.50</PrezzoTotale>"
          "</DettaglioLinee></DatiBeniServizi><Allegati><NomeAttachment>n.1/2026.pdf</NomeAttachment>"
          "<Attachment>Y2lhbw==</Attachment></Allegati></FatturaElettronicaBody></p:FatturaElettronica>")};
}

const LettoreDiFile fattura({u"fattura_00001.xml"_s, semiFattura, [](const Sessione &sessione, const QString &file) {
                                 // The result is dropped. If the invoice is refused here, the
                                 // intake below is not reached for this file.
                                 Protocollo::AllegatoFatturaPA(sessione, file);
                                 acquisisci(sessione, file);
                             }});

const LettoreDiFile
    descrittore({u"descrittore.txt"_s,
                 [](const Sessione &) {
                     // FilePath names the descriptor itself, a file that is sure to be there, so
                     // the reader finds something to attach. The subject pattern has wildcards and
                     // a set in brackets, which damage can leave unclosed.
                     return Semi{
                         "<Oggetto>Domanda 1</Oggetto>\r\n<DataRiferimento>2026-03-05</DataRiferimento>\r\n"
                         "<NumeroRiferimento>7</NumeroRiferimento>\r\n<Argomento>*iscr?zion[ei]*</Argomento>\r\n"
                         "<FilePath>descrittore.txt</FilePath>\r\n<Email>a@esempio.it</Email>\r\n"
                         "<CodiceFiscale>RSSNNA80A41A944X</CodiceFiscale>\r\n<PartitaIVA>01234567890</PartitaIVA>\r\n"};
                 },
                 acquisisci});

} // namespace
