/*
 * Joins documents: accoda puts another one at the end, either as a section on a new page or
 * running on in the last section, and inserisciAlSegnalibro puts it at a bookmark. Both pass the
 * blocks one by one through a single Innesto, which fits them to the target. For a new page,
 * accoda first closes the old section, then lets the other document's section description take its
 * place at the end, and only then sets page start, headings and numbers. The headings seen so far
 * are kept in m_intestazioni, so that a later section does not inherit them unasked.
 */
#include "platform/documents/word_graft.h"

using pugi::xml_node;

namespace {

const QString tipi = u"[Content_Types].xml"_s;
const QByteArray tipoRelazione = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/";
const QByteArray tipoContenuto = "application/vnd.openxmlformats-officedocument.wordprocessingml.";

using Intestazione = std::pair<QByteArray, QByteArray>; // element and type: w:headerReference, default

// Looks at all depths, so the body gives the headings of all its sections. A null node gives an
// empty set, which accoda relies on when the other document has no inner section.
std::set<Intestazione> intestazioniDi(xml_node nodo)
{
    std::set<Intestazione> trovate;
    for (const pugi::xpath_node &riferimento : nodo.select_nodes(".//w:headerReference | .//w:footerReference"))
        trovate.emplace(riferimento.node().name(), riferimento.node().attribute("w:type").value());
    return trovate;
}

// LibreOffice puts a blank sheet between two odd pages, so a section starts from 1 only where its numbers show.
void numeraPagine(xml_node sezione, bool daUno)
{
    static const std::initializer_list<std::string_view> dopoNumero{"w:cols",      "w:formProt",  "w:vAlign",
                                                                    "w:noEndnote", "w:titlePg",   "w:textDirection",
                                                                    "w:bidi",      "w:rtlGutter", "w:docGrid"};
    // Removing from a missing w:pgNumType does nothing. In the other case a start that the section
    // already has is left alone.
    if (!daUno)
        sezione.child("w:pgNumType").remove_attribute("w:start");
    else if (const xml_node numero = figlioPrimaDi(sezione, "w:pgNumType", dopoNumero); !numero.attribute("w:start"))
        scriviAttributo(numero, "w:start", "1");
}

} // namespace

// The entry in the content types is added without looking for an older one, so the part must be
// new: the callers here ask contiene first. Part names there begin with a slash, names in the
// package do not.
void DocumentoWord::aggiungiParte(const QString &parte, const QByteArray &contenuto, const QByteArray &tipo)
{
    m_pacchetto.scrivi(parte, contenuto);
    xml_node voce = apri(tipi).document_element().append_child("Override");
    voce.append_attribute("PartName") = ('/' + parte.toUtf8()).constData();
    voce.append_attribute("ContentType") = tipo.constData();
}

// Gives back the id of an equal relation, or adds one. Inner targets are compared as full paths,
// so "header1.xml" beside word/document.xml equals "/word/header1.xml"; meta must therefore begin
// with a slash unless it is external.
QByteArray DocumentoWord::relazione(const QByteArray &tipo, const QByteArray &meta, bool esterna)
{
    const QString nome = relazioniDi(m_parte);
    xml_node radice = apri(nome).document_element();
    for (const xml_node relazione : radice.children()) {
        const QByteArray sua =
            ::esterna(relazione) ? valore(relazione, "Target") : '/' + parteIndicata(m_parte, relazione).toUtf8();
        if (::esterna(relazione) == esterna && sua == meta && tipo == valore(relazione, "Type"))
            return valore(relazione, "Id");
    }
    QByteArray id;
    // The empty id makes the first round run. With rIdN1 and rIdN2 taken, it stops at rIdN3.
    for (int numero = 1; id.isEmpty() || radice.find_child_by_attribute("Id", id.constData()); ++numero)
        id = "rIdN" + QByteArray::number(numero);
    xml_node nuova = radice.append_child("Relationship");
    nuova.append_attribute("Id") = id.constData();
    nuova.append_attribute("Type") = tipo.constData();
    nuova.append_attribute("Target") = meta.constData();
    if (esterna)
        nuova.append_attribute("TargetMode") = "External";
    return id;
}

// On a new page; headings that it does not have would come from the section before.
void DocumentoWord::iniziaSezione(xml_node sezione)
{
    static const std::initializer_list<std::string_view> dopoTipo{
        "w:pgSz",      "w:pgMar",         "w:paperSrc", "w:pgBorders", "w:lnNumType",
        "w:pgNumType", "w:cols",          "w:formProt", "w:vAlign",    "w:noEndnote",
        "w:titlePg",   "w:textDirection", "w:bidi",     "w:rtlGutter", "w:docGrid"};
    scriviAttributo(figlioPrimaDi(sezione, "w:type", dopoTipo), "w:val", "nextPage");

    const std::set<Intestazione> sue = intestazioniDi(sezione);
    // m_intestazioni must be filled by now. If earlier sections had a "first" and a "default"
    // header and this one has only "default", it gets an empty "first".
    for (const auto &[elemento, tipo] : *m_intestazioni) {
        if (sue.contains({elemento, tipo}))
            continue;
        const bool piede = elemento == "w:footerReference";
        const QString parte = piede ? u"word/piede-vuoto.xml"_s : u"word/testata-vuota.xml"_s;
        const QByteArray radice = piede ? "w:ftr" : "w:hdr";
        const QByteArray genere = piede ? "footer" : "header";
        // One empty header and one empty footer serve the whole document: later sections find the
        // part here and its id through relazione.
        if (!m_pacchetto.contiene(parte)) {
            aggiungiParte(parte,
                          '<' + radice
                              + " xmlns:w=\"http://schemas.openxmlformats.org/wordprocessingml/2006/main\"><w:p/></"
                              + radice + '>',
                          tipoContenuto + genere + "+xml");
        }
        // References must be the first children of a section description, ahead of w:type.
        xml_node riferimento = sezione.prepend_child(elemento.constData());
        riferimento.append_attribute("w:type") = tipo.constData();
        riferimento.append_attribute("r:id") =
            relazione(tipoRelazione + genere, '/' + parte.toUtf8(), false).constData();
    }
}

void DocumentoWord::accoda(const DocumentoWord &altro, Inizio inizio)
{
    // The whole body is searched only at the first document. After that the sections just added
    // are merged in.
    if (!m_intestazioni)
        m_intestazioni = intestazioniDi(corpo());
    xml_node fine = fondo().last_child(); // a search from the start would read all earlier letters for each new one
    if (!haNome(fine, "w:sectPr"))
        fine = fondo().child("w:sectPr");
    if (!fine)
        fine = fondo().append_child("w:sectPr");
    if (inizio == NuovaPagina) {
        // A section ends with the paragraph that carries its description.
        xml_node ultimo = fine.previous_sibling();
        // A table cannot carry a section's description, and a paragraph that already ends a
        // section cannot end a second one, so both get a new paragraph behind them.
        if (!haNome(ultimo, "w:p") || ultimo.child("w:pPr").child("w:sectPr"))
            ultimo = fondo().insert_child_before("w:p", fine);
        xml_node forma = ultimo.child("w:pPr");
        if (!forma)
            forma = ultimo.prepend_child("w:pPr");
        forma.append_copy(fine);
    }

    Innesto innesto(*this, altro);
    xml_node sezione;
    for (const xml_node blocco : altro.corpo().children()) {
        if (haNome(blocco, "w:sectPr"))
            continue;
        xml_node nuovo = innesto.copia(blocco, fine);
        // Running on, the text belongs to the target's section, so breaks inside it are dropped.
        // On a new page the first inner break is remembered: it describes the pages with which the
        // other document begins.
        if (inizio == DiSeguito)
            nuovo.child("w:pPr").remove_child("w:sectPr");
        else if (!sezione)
            sezione = nuovo.child("w:pPr").child("w:sectPr");
    }
    if (inizio == NuovaPagina) {
        const xml_node sua = altro.corpo().child("w:sectPr");
        // The last section is described at the end of the body, so the other document's
        // description replaces the old one, whose copy now closes the earlier section. Without
        // one, an empty description keeps the old page setup from spreading to the new pages.
        const xml_node nuova = sua ? innesto.copia(sua, fine) : fondo().insert_child_before("w:sectPr", fine);
        fondo().remove_child(fine);
        // With inner breaks the new pages begin with the first of them, else the final description
        // covers all of them.
        iniziaSezione(sezione ? sezione : nuova);
        numeraPagine(sezione ? sezione : nuova, !altro.testateCon("PAGE").isEmpty());
        m_intestazioni->merge(intestazioniDi(sezione));
        m_intestazioni->merge(intestazioniDi(nuova));
    }
    m_modulo.reset();
    if (++m_accodati % 100 == 0)
        riponi();
}

void DocumentoWord::inserisciAlSegnalibro(const QString &nome, const DocumentoWord &altro)
{
    // Each block goes directly in front of the same node, which keeps them in their order. Section
    // breaks are dropped, as the text joins the section around the bookmark.
    const xml_node seguente = apriVarco(nome);
    Innesto innesto(*this, altro);
    for (const xml_node blocco : altro.corpo().children()) {
        if (!haNome(blocco, "w:sectPr"))
            innesto.copia(blocco, seguente).child("w:pPr").remove_child("w:sectPr");
    }
    m_modulo.reset();
}
