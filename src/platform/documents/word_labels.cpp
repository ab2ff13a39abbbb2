/*
 * Makes sheets of labels for a mail merge. affianca takes the body as one label and rebuilds the
 * document as a table of fixed size, with the label copied into each place. separaEtichette
 * instead takes a sheet that was laid out elsewhere, in cells or text boxes. In both, a field NEXT
 * opens each label after the first, so that each shows another person. Measures are in millimetres
 * until ventesimi turns them into twentieths of a point for the file.
 */
#include "platform/documents/word_labels.h"

#include "platform/documents/office_xml.h"
#include "platform/documents/word_document.h"
#include "platform/documents/word_fields.h"
#include "platform/documents/word_writer.h"

using pugi::xml_node;
using Word::aggiungi;
using Word::FoglioEtichette;
using Word::ventesimi;

namespace {

// A table must be followed by a paragraph, which must not slip onto a page of its own.
constexpr double perIlParagrafoFinale = 0.7;

// A row or a column of the table: labels, or the gap between them.
struct Fascia
{
    double misura;
    bool etichetta;
};

// Three labels of 60 at a step of 65 give 60, 5, 60, 5, 60. At a step of 60.5 the gap is too
// narrow for a column, so the labels take it in: 60.5, 60.5, 60.
std::vector<Fascia> fasce(int quante, double etichetta, double passo, double disponibile)
{
    std::vector<Fascia> tutte;
    const bool staccate = passo - etichetta > 1; // a word processor gives no row or column less than about that
    for (int i = 1; i < quante; ++i) {
        tutte.push_back({staccate ? etichetta : passo, true});
        if (staccate)
            tutte.push_back({passo - etichetta, false});
    }
    // No gap follows the last label, and it is cut to what the page leaves: with 180 available and
    // a step of 65, 180 - 130 = 50 instead of 60. At least 1 remains, even if nothing is left.
    tutte.push_back({std::max(1.0, std::min(etichetta, disponibile - passo * (quante - 1))), true});
    return tutte;
}

// As low as a paragraph can reasonably be: a line of exactly 20 twentieths, one point or about
// 0.35 mm. It therefore fits into narrow gap rows, and at the end of the page into the 0.7 mm kept
// free there.
void paragrafoVuoto(xml_node dove)
{
    const xml_node forma = aggiungi(aggiungi(dove, "w:p"), "w:pPr");
    aggiungi(forma, "w:spacing", {{"w:before", "0"}, {"w:after", "0"}, {"w:line", "20"}, {"w:lineRule", "exact"}});
    Word::completaAspetto(aggiungi(forma, "w:rPr"), {.corpo = 1});
}

// The field must come before the others in the paragraph, which would otherwise still read the
// previous record, but after w:pPr, which has to stay the first child.
void prendiIlProssimo(xml_node paragrafo)
{
    const xml_node forma = paragrafo.child("w:pPr");
    xml_node campo =
        forma ? paragrafo.insert_child_after("w:fldSimple", forma) : paragrafo.prepend_child("w:fldSimple");
    campo.append_attribute("w:instr") = " NEXT ";
}

bool haCampo(xml_node dove, QStringView tipo)
{
    return std::ranges::any_of(cercaCampi(dove), [tipo](const CampoWord &campo) { return campo.tipo() == tipo; });
}

void riempi(xml_node cella, xml_node etichetta, bool prima)
{
    // A label that begins with a table would have its fields read before the first paragraph of
    // the cell. An empty one in front gives NEXT its place.
    if (!prima && !haNome(etichetta.first_child(), "w:p"))
        paragrafoVuoto(cella);
    for (const xml_node blocco : etichetta.children())
        cella.append_copy(blocco);
    // A cell must end with a paragraph. This also guarantees that the search for w:p below finds
    // one, even for an empty label.
    if (!haNome(cella.last_child(), "w:p"))
        paragrafoVuoto(cella);
    if (!prima)
        prendiIlProssimo(cella.child("w:p"));
}

void scriviTabella(xml_node tabella, xml_node etichetta, const FoglioEtichette &foglio, QSizeF pagina)
{
    // The origin becomes the page margin, so only the rest of the page is left for the table.
    const auto colonne =
        fasce(foglio.colonne, foglio.etichetta.width(), foglio.passo.width(), pagina.width() - foglio.origine.x());
    const auto righe = fasce(foglio.righe, foglio.etichetta.height(), foglio.passo.height(),
                             pagina.height() - foglio.origine.y() - perIlParagrafoFinale);
    const auto margini = [](xml_node dove, double quanto) {
        for (const char *lato : {"w:left", "w:right"})
            aggiungi(dove, lato, {{"w:w", ventesimi(quanto)}, {"w:type", "dxa"}});
    };
    const xml_node forma = aggiungi(tabella, "w:tblPr");
    aggiungi(forma, "w:tblW", {{"w:w", "0"}, {"w:type", "auto"}});
    // Fixed, or long names would widen their column and push the labels off their places.
    aggiungi(forma, "w:tblLayout", {{"w:type", "fixed"}});
    // Without this, word processors pad the cells left and right. The distance of the text from
    // the edge comes from rientra alone.
    margini(aggiungi(forma, "w:tblCellMar"), 0);
    const xml_node griglia = aggiungi(tabella, "w:tblGrid");
    for (const Fascia &colonna : colonne)
        aggiungi(griglia, "w:gridCol", {{"w:w", ventesimi(colonna.misura)}});

    // True for the first label only. Filling goes along the row, then down: a sheet of 2 by 2 gets
    // three fields NEXT and shows four people.
    bool prima = true;
    for (const Fascia &fascia : righe) {
        const xml_node riga = aggiungi(tabella, "w:tr");
        aggiungi(aggiungi(riga, "w:trPr"), "w:trHeight", {{"w:val", ventesimi(fascia.misura)}, {"w:hRule", "exact"}});
        for (const Fascia &colonna : colonne) {
            const xml_node cella = aggiungi(riga, "w:tc");
            const xml_node aspetto = aggiungi(cella, "w:tcPr");
            aggiungi(aspetto, "w:tcW", {{"w:w", ventesimi(colonna.misura)}, {"w:type", "dxa"}});
            aggiungi(aspetto, "w:vAlign", {{"w:val", "center"}});
            if (fascia.etichetta && colonna.etichetta)
                riempi(cella, etichetta, std::exchange(prima, false));
            else
                paragrafoVuoto(cella);
        }
    }
}

void rientra(xml_node paragrafo, double quanto)
{
    const xml_node forma = paragrafo.child("w:pPr") ? paragrafo.child("w:pPr") : paragrafo.prepend_child("w:pPr");
    xml_node rientro = figlioPrimaDi(forma, "w:ind",
                                     {"w:contextualSpacing", "w:mirrorIndents", "w:suppressOverlap", "w:jc",
                                      "w:textDirection", "w:textAlignment", "w:outlineLvl", "w:rPr"});
    // The old indents go altogether, first line and hanging included, as they were meant for a
    // whole page and not for a label.
    rientro.remove_attributes();
    for (const char *lato : {"w:left", "w:right"})
        scriviAttributo(rientro, lato, ventesimi(quanto));
}

void scriviSezione(xml_node sezione, const FoglioEtichette &foglio, QSizeF pagina)
{
    aggiungi(sezione, "w:pgSz",
             {{"w:w", ventesimi(pagina.width())},
              {"w:h", ventesimi(pagina.height())},
              {"w:orient", pagina.width() > pagina.height() ? "landscape" : "portrait"}});
    // The first label's corner is set by the top and left margins. The others are zero, so that
    // the table may reach the edge of the paper.
    aggiungi(sezione, "w:pgMar",
             {{"w:top", ventesimi(foglio.origine.y())},
              {"w:right", "0"},
              {"w:bottom", "0"},
              {"w:left", ventesimi(foglio.origine.x())},
              {"w:header", "0"},
              {"w:footer", "0"},
              {"w:gutter", "0"}});
    // The usual tray is left unsaid, which leaves the choice to the printer.
    if (const QByteArray cassetto = QByteArray::number(foglio.cassetto); foglio.cassetto != FoglioEtichette::Solito)
        aggiungi(sezione, "w:paperSrc", {{"w:first", cassetto}, {"w:other", cassetto}});
}

// LibreOffice writes the text boxes of a sheet from the last one to the first.
void ordinaCaselle(xml_node testo)
{
    struct Casella
    {
        std::pair<int, int> posto; // down the sheet, then across
        xml_node brano;
    };
    // Boxes are sorted within their paragraph only, since each run goes back to the one it came
    // from.
    std::map<xml_node, std::vector<Casella>> perParagrafo;
    for (const pugi::xpath_node &ancora : testo.select_nodes(".//wp:anchor[.//w:txbxContent]")) {
        const auto distanza = [&](const char *verso) {
            return ancora.node().child(verso).child("wp:posOffset").text().as_int();
        };
        // The anchor may lie deeper in its run, for instance inside mc:AlternateContent. The
        // nearest run directly in a paragraph is taken, so that the box moves with all its
        // wrapping.
        const xml_node brano = ancora.node().select_node("ancestor::w:r[parent::w:p][1]").node();
        perParagrafo[brano.parent()].push_back({{distanza("wp:positionV"), distanza("wp:positionH")}, brano});
    }
    for (auto &[paragrafo, caselle] : perParagrafo) {
        std::ranges::stable_sort(caselle, {}, &Casella::posto);
        // Moving each run to the end in turn leaves them sorted: a box at (0, 900) down and across
        // comes before one at (300, 0).
        for (const Casella &casella : caselle)
            xml_node(paragrafo).append_move(casella.brano);
    }
}

} // namespace

void DocumentoWord::affianca(const FoglioEtichette &foglio)
{
    const xml_node misure = corpo().child("w:sectPr").child("w:pgSz");
    constexpr int latoMassimo = 31680; // 22 inches: a word processor has no larger page
    // A missing size reads as 0, and the page then comes from the labels alone.
    const auto lato = [&](const char *nome) { return std::clamp(misure.attribute(nome).as_int(), 0, latoMassimo); };
    const QSizeF sua = QSizeF(lato("w:w"), lato("w:h")) * 25.4 / 1440;
    // Each side is enlarged by itself: 210 x 297 with labels reaching 200 x 300 becomes 210 x 300.
    const QSizeF pagina = foglio.pagina.isValid() ? foglio.pagina : sua.expandedTo(foglio.ingombro());

    // The label is kept apart because the body is emptied before the table is written. The page
    // size above is read beforehand for the same reason.
    pugi::xml_document etichetta;
    for (const xml_node blocco : corpo().children()) {
        if (haNome(blocco, "w:p"))
            rientra(etichetta.append_copy(blocco), foglio.rientro);
        else if (!haNome(blocco, "w:sectPr"))
            etichetta.append_copy(blocco);
    }
    corpo().remove_children();
    scriviTabella(aggiungi(corpo(), "w:tbl"), etichetta, foglio, pagina);
    paragrafoVuoto(corpo());
    scriviSezione(aggiungi(corpo(), "w:sectPr"), foglio, pagina);
    m_modulo.reset();
    // The old section has gone with its headings, so accoda must collect them afresh.
    m_intestazioni.reset();
}

void DocumentoWord::separaEtichette()
{
    // Such a sheet already moves on by itself. This also makes a second call harmless.
    if (haCampo(corpo(), u"NEXT"))
        return;
    // The same text boxes again, for older programs: they would take people of their own.
    for (const pugi::xpath_node &copia : corpo().select_nodes(".//mc:Fallback[.//w:txbxContent]"))
        copia.parent().remove_child(copia.node());
    ordinaCaselle(corpo());
    bool prima = true;
    // Only the outermost cells and boxes count as labels, since a table nested in one still
    // belongs to the same person.
    for (const pugi::xpath_node &trovata :
         corpo().select_nodes(".//*[(self::w:tc or self::w:txbxContent) "
                              "and not(ancestor::w:tc or ancestor::w:txbxContent)]")) {
        // The order of the conditions matters: a cell without fields, such as a gap, must not use
        // up prima. With fields in the first and third cells, only the third gets NEXT.
        if (haCampo(trovata.node(), u"MERGEFIELD") && !std::exchange(prima, false))
            prendiIlProssimo(trovata.node().select_node(".//w:p").node());
    }
}
