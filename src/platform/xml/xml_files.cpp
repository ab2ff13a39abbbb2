/*
 * Checks XML data against a schema and runs style sheets over XML files, with libxml2 and libxslt.
 * The check reads the document as a stream while the schema follows each node; the transformation
 * loads both files as trees, applies one to the other and saves the result. The libraries report
 * failure by return values and callbacks, which become exceptions here. Their objects sit in smart
 * pointers with the matching free function, so an exception releases them too, in reverse order of
 * creation.
 */
#include "platform/xml/xml_files.h"

#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "platform/values/unreadable_file.h"

#include <libxml/parser.h>
#include <libxml/xmlreader.h>
#include <libxml/xmlschemas.h>
#include <libxslt/security.h>
#include <libxslt/transform.h>
#include <libxslt/xsltutils.h>

namespace {

using Documento = std::unique_ptr<xmlDoc, decltype(&xmlFreeDoc)>;

// The two message flags only keep the parser from printing; the reason can still be asked for with
// xmlGetLastError.
constexpr int senzaReteNeMessaggi = XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING;

// The library tells its errors one after the other; the first is the reason.
void primoErrore(void *testo, auto *errore)
{
    // testo is the QString whose address was registered with this handler, so it must live as long
    // as the context that may report to it.
    if (auto *motivo = static_cast<QString *>(testo); motivo->isEmpty() && errore && errore->message)
        *motivo = QString::fromUtf8(errore->message).trimmed();
}

[[noreturn]] void nonValido(const QString &motivo)
{
    throw Errore(u"XML non valido: "_s + motivo);
}

[[noreturn]] void malFormato()
{
    // Call this straight after the failure, since a later call into the library may replace its
    // last error. Without a recorded error the reason stays empty.
    nonValido(xmlGetLastError() ? QString::fromUtf8(xmlGetLastError()->message).trimmed() : QString());
}

Documento leggi(const QByteArray &testo)
{
    Documento documento(xmlReadMemory(testo.constData(), int(testo.size()), nullptr, nullptr, senzaReteNeMessaggi),
                        &xmlFreeDoc);
    if (!documento)
        malFormato();
    return documento;
}

Documento leggiDaFile(const QString &percorso)
try {
    // The handler below covers both the opening and the parsing, so either failure comes out with
    // the file's name.
    QFile file(percorso);
    if (!file.open(QIODevice::ReadOnly))
        throw Errore(file.errorString());
    return leggi(file.readAll());
} catch (const Errore &errore) {
    throw FileIllegibile(percorso, errore);
}

// A style sheet computes; it has no business with other files or the net, neither while it is read nor while it runs.
void limitaFogliDiStile()
{
    // Static because libxslt keeps only a pointer to its default preferences: they must still
    // exist when later contexts take them up.
    static const std::unique_ptr<xsltSecurityPrefs, decltype(&xsltFreeSecurityPrefs)> limiti(xsltNewSecurityPrefs(),
                                                                                             &xsltFreeSecurityPrefs);
    for (const auto vietato : {XSLT_SECPREF_READ_FILE, XSLT_SECPREF_WRITE_FILE, XSLT_SECPREF_CREATE_DIRECTORY,
                               XSLT_SECPREF_READ_NETWORK, XSLT_SECPREF_WRITE_NETWORK})
        xsltSetSecurityPrefs(limiti.get(), vietato, xsltSecurityForbid);
    xsltSetDefaultSecurityPrefs(limiti.get());
}

} // namespace

void FileXml::convalida(const QByteArray &documento, const QString &schema)
{
    QString motivo;
    const std::unique_ptr<xmlSchemaParserCtxt, decltype(&xmlSchemaFreeParserCtxt)> lettore(
        xmlSchemaNewParserCtxt(QFile::encodeName(schema).constData()), &xmlSchemaFreeParserCtxt);
    xmlSchemaSetParserStructuredErrors(lettore.get(), primoErrore, &motivo);
    const std::unique_ptr<xmlSchema, decltype(&xmlSchemaFree)> regole(xmlSchemaParse(lettore.get()), &xmlSchemaFree);
    if (!regole)
        throw Errore(u"Impossibile leggere lo schema %1: %2"_s.arg(schema, motivo));

    const std::unique_ptr<xmlSchemaValidCtxt, decltype(&xmlSchemaFreeValidCtxt)> verifica(
        xmlSchemaNewValidCtxt(regole.get()), &xmlSchemaFreeValidCtxt);
    xmlSchemaSetValidStructuredErrors(verifica.get(), primoErrore, &motivo);
    // Node by node: a large one needs no tree, and can be stopped.
    const std::unique_ptr<xmlTextReader, decltype(&xmlFreeTextReader)> nodi(
        xmlReaderForMemory(documento.constData(), int(documento.size()), nullptr, nullptr, senzaReteNeMessaggi),
        &xmlFreeTextReader);
    // The schema must be attached before the first read. Success (0) is turned into 1, the value
    // for "a node was read", so that the loop starts; a failure becomes -1 and skips it. Reading
    // then gives 1 for each node, 0 at the end and -1 on an error. The reader is declared after
    // the validation context and so is freed before the context it is plugged into.
    int letto = xmlTextReaderSchemaValidateCtxt(nodi.get(), verifica.get(), 0) == 0 ? 1 : -1;
    for (LavoroLungo lavoro(u"Convalida del file XML ..."_s); letto == 1; letto = xmlTextReaderRead(nodi.get()))
        lavoro.vaiA();
    // Comes before the schema's verdict, which would otherwise rest on a part of the document.
    if (letto != 0)
        malFormato();
    if (xmlSchemaIsValid(verifica.get()) != 1)
        nonValido(motivo);
}

void FileXml::trasforma(const QString &documento, const QString &foglioDiStile, const QString &risultato)
{
    // Must precede the parsing of the sheet, since that already loads what it imports or includes.
    limitaFogliDiStile();
    const Documento letto = leggiDaFile(documento);
    Documento testoFoglio = leggiDaFile(foglioDiStile);
    const std::unique_ptr<xsltStylesheet, decltype(&xsltFreeStylesheet)> foglio(
        xsltParseStylesheetDoc(testoFoglio.get()), &xsltFreeStylesheet);
    // The tree passes to the style sheet on success only; after a failure testoFoglio still owns
    // and frees it.
    if (!foglio)
        throw Errore(u"Il foglio di stile %1 non è valido."_s.arg(foglioDiStile));
    testoFoglio.release(); // the style sheet owns it now

    const std::unique_ptr<xsltTransformContext, decltype(&xsltFreeTransformContext)> contesto(
        xsltNewTransformContext(foglio.get(), letto.get()), &xsltFreeTransformContext);
    const Documento trasformato(
        xsltApplyStylesheetUser(foglio.get(), letto.get(), nullptr, nullptr, nullptr, contesto.get()), &xmlFreeDoc);
    xmlChar *testo = nullptr;
    int lunghezza = 0;
    // A tree alone does not prove success: a sheet that stops itself with a terminating
    // xsl:message leaves another state in the context, which is why the context is created here
    // and not inside the library.
    if (!trasformato || contesto->state != XSLT_STATE_OK
        || xsltSaveResultToString(&testo, &lunghezza, trasformato.get(), foglio.get()) != 0)
        throw Errore(u"Impossibile trasformare il file %1 con %2."_s.arg(documento, foglioDiStile));
    const std::unique_ptr<xmlChar, void (*)(void *)> daLiberare(testo, [](void *memoria) { xmlFree(memoria); });

    // Reached only when every step has succeeded. An empty result is no failure: the text is then
    // null with length 0, and an empty content is written.
    scriviFile(risultato, QByteArray(reinterpret_cast<const char *>(testo), lunghezza));
}
