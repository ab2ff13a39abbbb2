/*
 * Finds bookmarks in the body and writes text or tables at them. luogo brings a bookmark down to a
 * start mark inside a paragraph, vaiACapo splits a paragraph in front of a node, and scriviDavanti
 * puts runs before a node that stays where it is, which keeps them in order. The public methods
 * that write build on these, and drop m_modulo at the end, because its fields hold nodes of the
 * tree that has just changed.
 */
#include "platform/documents/word_document.h"

#include "platform/documents/office_xml.h"
#include "platform/documents/word_fields.h"
#include "platform/documents/word_writer.h"
#include "platform/values/error.h"

using pugi::xml_node;

namespace {

xml_node cerca(xml_node corpo, const QString &nome)
{
    return corpo.find_node([&](xml_node nodo) {
        return haNome(nodo, "w:bookmarkStart")
               && QString::fromUtf8(nodo.attribute("w:name").value()).compare(nome, Qt::CaseInsensitive) == 0;
    });
}

// None when the bookmark ends in another paragraph.
xml_node fineDi(xml_node marca)
{
    // Looks only among the siblings. An empty node gives an empty result, which
    // scriviDopoSegnalibro relies on when there is no bookmark.
    const QByteArrayView id = marca.attribute("w:id").value();
    return marca.parent().find_child(
        [&](xml_node nodo) { return haNome(nodo, "w:bookmarkEnd") && id == nodo.attribute("w:id").value(); });
}

// The bookmark as a place within a paragraph, with nothing marked: the text it held gives way.
xml_node luogo(xml_node corpo, const QString &nome)
{
    xml_node marca = cerca(corpo, nome);
    if (!marca)
        throw Errore(u"Il documento non ha il segnalibro %1."_s.arg(nome));
    if (!haNome(marca.parent(), "w:p")) { // between two paragraphs
        // The mark moves into the next paragraph, or into a new empty one when none follows. There
        // it stands behind w:pPr, which must come first.
        xml_node paragrafo = marca.next_sibling("w:p");
        if (!paragrafo)
            paragrafo = marca.parent().insert_child_after("w:p", marca);
        const xml_node forma = paragrafo.child("w:pPr");
        marca = forma ? paragrafo.insert_move_after(marca, forma) : paragrafo.prepend_move(marca);
    }
    const xml_node fine = fineDi(marca);
    // The end mark stays, and other bookmarks in between go with the text. Without an end in this
    // paragraph nothing is removed.
    while (fine && marca.next_sibling() != fine)
        marca.parent().remove_child(marca.next_sibling());
    return marca;
}

// Ends the paragraph in front of the node, which begins a new one that looks the same. Returns the ended one.
xml_node vaiACapo(xml_node nodo)
{
    // The node has to be a direct child of the paragraph. It stays in it with all that follows,
    // and only what stands in front moves out, so a caller can go on using the node.
    xml_node paragrafo = nodo.parent();
    xml_node primo = paragrafo.parent().insert_child_before("w:p", paragrafo);
    const xml_node forma = paragrafo.child("w:pPr");
    // The new paragraph comes first, so a section break must stay with the second one, or the
    // section would end twice.
    if (forma)
        primo.append_copy(forma).remove_child("w:sectPr");
    while (const xml_node spostato = forma ? forma.next_sibling() : paragrafo.first_child()) {
        if (spostato == nodo)
            break;
        primo.append_move(spostato);
    }
    return primo;
}

// Text looks here as in the run that follows, else as in the one before, else as the paragraph says.
xml_node aspettoPresso(xml_node nodo)
{
    // The run that follows decides even if it has no w:rPr; the callers then put an empty one in
    // its place.
    if (const xml_node seguente = nodo.next_sibling("w:r"))
        return seguente.child("w:rPr");
    if (const xml_node precedente = nodo.previous_sibling("w:r"))
        return precedente.child("w:rPr");
    return nodo.parent().child("w:pPr").child("w:rPr");
}

// On one page with the next. Only the name of its style may come before that.
void tieniUnito(xml_node paragrafo)
{
    xml_node forma = paragrafo.child("w:pPr");
    if (!forma)
        forma = paragrafo.prepend_child("w:pPr");
    if (forma.child("w:keepNext"))
        return;
    if (const xml_node stile = forma.child("w:pStyle"))
        forma.insert_child_after("w:keepNext", stile);
    else
        forma.prepend_child("w:keepNext");
}

void scriviDavanti(xml_node marca, xml_node aspetto, const std::vector<Word::Brano> &brani)
{
    for (const Word::Brano &brano : brani) {
        QString righe = brano.testo;
        righe.replace(u"\r\n"_s, u"\n"_s).replace(u'\r', u'\n');
        bool prima = true;
        for (const QString &riga : righe.split(u'\n')) {
            // A break ends the paragraph at the mark: of "uno" and "due" on two lines, the first
            // ends up in a paragraph of its own and the second stands before the mark in the next.
            // With brano.unito each paragraph ended this way is tied to the following one, the
            // last isn't.
            if (!std::exchange(prima, false)) {
                const xml_node finito = vaiACapo(marca);
                if (brano.unito)
                    tieniUnito(finito);
            }
            const xml_node nuovo = marca.parent().insert_child_before("w:r", marca);
            riempiBrano(nuovo, aspetto, riga);
            Word::completaAspetto(nuovo.child("w:rPr"), brano);
        }
    }
}

void riempiCella(xml_node cella, const QString &testo, bool intestazione)
{
    cella.append_child("w:tcPr").append_child("w:tcW").append_attribute("w:type") = "auto";
    xml_node paragrafo = cella.append_child("w:p");
    pugi::xml_document aspetto;
    if (intestazione)
        aspetto.append_child("w:rPr").append_child("w:b");
    riempiBrano(paragrafo.append_child("w:r"), aspetto.first_child(), testo);
}

void leggiParagrafi(xml_node nodo, QString &testo)
{
    // Tables are passed through down to the paragraphs of their cells, so each of these gets a
    // line of its own.
    for (const xml_node figlio : nodo.children()) {
        if (haNome(figlio, "w:p"))
            testo += testoDi(figlio) + u'\n';
        else
            leggiParagrafi(figlio, testo);
    }
}

} // namespace

bool DocumentoWord::contieneSegnalibro(const QString &nome) const
{
    return cerca(corpo(), nome);
}

xml_node DocumentoWord::apriVarco(const QString &nome)
{
    const xml_node marca = luogo(corpo(), nome);
    xml_node primo = vaiACapo(marca);
    // The front part stays only when one of its runs holds more than its look; the copied w:pPr
    // doesn't count.
    if (!primo.select_node("w:r/*[not(self::w:rPr)]")) // LibreOffice leaves empty runs beside a bookmark
        primo.parent().remove_child(primo);
    return marca.parent();
}

void DocumentoWord::scriviAlSegnalibro(const QString &nome, const QString &testo)
{
    scriviAlSegnalibro(nome, std::vector{Word::Brano{testo}});
}

void DocumentoWord::scriviAlSegnalibro(const QString &nome, const std::vector<Word::Brano> &brani)
{
    const xml_node marca = luogo(corpo(), nome);
    pugi::xml_document solito;
    if (!solito.append_copy(aspettoPresso(marca)))
        solito.append_child("w:rPr");

    scriviDavanti(marca, solito.first_child(), brani);
    m_modulo.reset();
}

void DocumentoWord::scriviDopoSegnalibro(const QString &nome, const std::vector<Word::Brano> &brani, Seguito dove)
{
    xml_node marca = cerca(corpo(), nome);
    xml_node fine = fineDi(marca);
    // A form field of this name serves when there is no bookmark. When there is neither, nothing
    // happens, while scriviAlSegnalibro throws.
    if (const int suo = campo(nome); !marca && suo >= 0)
        std::tie(marca, fine) = estremi(suo);
    if (!marca)
        return;
    if (!haNome(marca.parent(), "w:p"))
        return scriviAlSegnalibro(nome, brani);
    if (dove == InFondoAlParagrafo)
        fine = {};
    // An empty run holds the place while the text is written in front of it, and is removed
    // afterwards. With no end mark the place is the end of the paragraph.
    const xml_node posto = fine ? marca.parent().insert_child_after("w:r", fine) : marca.parent().append_child("w:r");
    pugi::xml_document solito;
    if (!solito.append_copy(aspettoPresso(posto)))
        solito.append_child("w:rPr");
    solito.first_child().remove_child("w:b");
    scriviDavanti(posto, solito.first_child(), brani);
    posto.parent().remove_child(posto);
    m_modulo.reset();
}

void DocumentoWord::inserisciAlSegnalibro(const QString &nome, const std::vector<QStringList> &righe)
{
    const xml_node seguente = apriVarco(nome);
    xml_node tabella = seguente.parent().insert_child_before("w:tbl", seguente);
    xml_node forma = tabella.append_child("w:tblPr");
    forma.append_child("w:tblW").append_attribute("w:type") = "auto";
    xml_node bordi = forma.append_child("w:tblBorders");
    for (const char *lato : {"w:top", "w:left", "w:bottom", "w:right", "w:insideH", "w:insideV"}) {
        xml_node bordo = bordi.append_child(lato);
        bordo.append_attribute("w:val") = "single";
        bordo.append_attribute("w:sz") = 4;
    }
    xml_node colonne = tabella.append_child("w:tblGrid");
    // The first row sets the number of columns; without rows there is no front() to ask.
    for (qsizetype i = 0; !righe.empty() && i < righe.front().size(); ++i)
        colonne.append_child("w:gridCol");
    for (const QStringList &valori : righe) {
        xml_node riga = tabella.append_child("w:tr");
        // Compared by address: a later row with the same texts is no heading.
        const bool intestazione = &valori == &righe.front();
        if (intestazione)
            riga.append_child("w:trPr").append_child("w:tblHeader"); // again on every page
        for (const QString &valore : valori)
            riempiCella(riga.append_child("w:tc"), valore, intestazione);
    }
    m_modulo.reset();
}

QString DocumentoWord::testo() const
{
    QString testo;
    leggiParagrafi(corpo(), testo);
    return testo;
}
