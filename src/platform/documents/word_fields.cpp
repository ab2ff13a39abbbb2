/*
 * Finds the fields in the XML of a text and changes them in place. A search walks the tree once
 * and hands out records with handles to the runs that hold the marks, so writing a result,
 * replacing an instruction or dissolving a field acts directly on the caller's document. The
 * handles outlive a move between paragraphs, but not the removal of their runs. Runs with several
 * marks must be split before a search, because it looks at the first mark of a run.
 */
#include "platform/documents/word_fields.h"

#include "platform/documents/office_xml.h"
#include "platform/values/error.h"

using pugi::xml_node;

namespace {

bool segnalibro(xml_node nodo)
{
    return haNome(nodo, "w:bookmarkStart") || haNome(nodo, "w:bookmarkEnd");
}

// Bookmarks between the marks of a field outlive its text.
void svuotaTra(xml_node prima, xml_node dopo)
{
    // An empty end node means up to the last child of the parent. The next sibling is taken first,
    // because a removed node leads nowhere.
    for (xml_node nodo = prima.next_sibling(); nodo && nodo != dopo;) {
        const xml_node seguente = nodo.next_sibling();
        if (!segnalibro(nodo))
            nodo.parent().remove_child(nodo);
        nodo = seguente;
    }
}

// A result of several paragraphs becomes one: the end mark and what follows it move up to the separator.
void riunisci(xml_node separatore, xml_node fine)
{
    xml_node primo = separatore.parent();
    xml_node ultimo = fine.parent();
    if (primo == ultimo)
        return;
    // A field that begins in one table cell and ends in another is refused here, before the merge
    // has moved or removed anything.
    if (primo.parent() != ultimo.parent())
        throw Errore(u"Il campo è diviso tra parti diverse del documento."_s);
    // Three cuts take the old result away: the rest of the first paragraph, the paragraphs in
    // between, and what precedes the end mark in the last one, its w:pPr included. The merged
    // paragraph thus looks like the first.
    svuotaTra(separatore, {});
    svuotaTra(primo, ultimo);
    while (ultimo.first_child() != fine)
        ultimo.remove_child(ultimo.first_child());
    // Moving keeps the node itself, so the caller's handle to the end mark stays good and now has
    // the first paragraph as its parent.
    while (xml_node nodo = ultimo.first_child())
        primo.append_move(nodo);
    ultimo.parent().remove_child(ultimo);
}

// The texts of a condition may have several paragraphs, and its parts then stand in as many: they become lines of one.
void suUnParagrafo(const CampoWord &campo)
{
    xml_node paragrafo = campo.inizio.parent();
    // Each round empties the next paragraph into the first one, until the end mark has arrived
    // there itself.
    while (!campo.semplice() && campo.fine.parent() != paragrafo) {
        xml_node seguente = paragrafo.next_sibling();
        if (!haNome(seguente, "w:p"))
            throw Errore(u"Il campo è diviso tra parti diverse del documento."_s);
        // A paragraph has one w:pPr, in front, so the second must go before the rest is moved. The
        // newline keeps apart what the paragraph break separated.
        seguente.remove_child("w:pPr");
        paragrafo.append_child("w:r").append_child("w:instrText").text() = "\n";
        while (const xml_node nodo = seguente.first_child())
            paragrafo.append_move(nodo);
        seguente.parent().remove_child(seguente);
    }
}

// The texts that touch a field on both sides; none where something else stands there.
std::pair<xml_node, xml_node> accanto(const CampoWord &campo)
{
    xml_node prima = campo.inizio.previous_sibling();
    while (segnalibro(prima))
        prima = prima.previous_sibling();
    xml_node dopo = (campo.semplice() ? campo.inizio : campo.fine).next_sibling();
    while (segnalibro(dopo))
        dopo = dopo.next_sibling();
    // The text must be the last thing in the run before and, properties aside, the first in the
    // run after. A tab or a break in between gives an empty pair.
    const xml_node chiusa = dopo.find_child([](xml_node nodo) { return !haNome(nodo, "w:rPr"); });
    if (haNome(prima.last_child(), "w:t") && haNome(chiusa, "w:t"))
        return {prima.last_child(), chiusa};
    return {};
}

// Works with a stack: a begin mark pushes a field, its end mark pops and files it. A field within
// another is therefore filed first, and one that isn't closed doesn't appear in the list.
class Ricerca
{
public:
    std::vector<CampoWord> trovati;

    void percorri(xml_node nodo)
    {
        for (const xml_node figlio : nodo.children()) {
            if (haNome(figlio, "w:r"))
                brano(figlio);
            else if (haNome(figlio, "w:bookmarkStart"))
                m_segnalibro = QString::fromUtf8(figlio.attribute("w:name").value());
            else if (haNome(figlio, "w:fldSimple"))
                trovati.push_back({.inizio = figlio,
                                   .istruzione = QString::fromUtf8(figlio.attribute("w:instr").value()),
                                   .segnalibro = m_segnalibro});
            else
                percorri(figlio);
        }
    }

private:
    void brano(xml_node nodo)
    {
        const QByteArrayView marca = nodo.child("w:fldChar").attribute("w:fldCharType").value();
        if (marca == "begin") {
            if (!m_aperti.empty())
                m_aperti.back().istruzione += u' '; // "IF{ MERGEFIELD Sesso }= ..."
            m_aperti.push_back({.inizio = nodo, .segnalibro = m_segnalibro});
        } else if (marca == "separate" && !m_aperti.empty()) {
            m_aperti.back().separatore = nodo;
        } else if (marca == "end" && !m_aperti.empty()) {
            m_aperti.back().fine = nodo;
            trovati.push_back(std::move(m_aperti.back()));
            m_aperti.pop_back();
            // The inner field is off the stack by now, so back() is the one around it. While that
            // has no separator, its instruction is still going on: a MERGEFIELD compared by an IF
            // gets true, one in the IF's result gets false.
            trovati.back().nellIstruzione = !m_aperti.empty() && !m_aperti.back().separatore;
        } else if (!m_aperti.empty() && !m_aperti.back().separatore) {
            for (const xml_node figlio : nodo.children("w:instrText"))
                m_aperti.back().istruzione += QString::fromUtf8(figlio.text().get());
        } else {
            percorri(nodo); // text boxes
        }
    }

    std::vector<CampoWord> m_aperti;
    // Not cleared when the bookmark closes, so a field further on still carries its name.
    QString m_segnalibro;
};

} // namespace

QString CampoWord::risultato() const
{
    if (semplice())
        return testoDi(inizio);
    QString testo;
    // Without a separator there is nowhere to start, and the result is empty.
    for (xml_node nodo = separatore.next_sibling(); nodo && nodo != fine; nodo = nodo.next_sibling())
        testo += testoDi(nodo);
    return testo;
}

void CampoWord::scrivi(const QString &testo)
{
    if (semplice()) {
        xml_node brano = inizio.child("w:r");
        while (xml_node altro = brano.next_sibling("w:r"))
            inizio.remove_child(altro);
        if (!brano)
            brano = inizio.append_child("w:r");
        return riempiBrano(brano, brano.child("w:rPr"), testo);
    }
    // A field without a result gets its separator right in front of the end mark; the record keeps
    // it for later calls.
    if (!separatore) {
        separatore = fine.parent().insert_child_before("w:r", fine);
        separatore.append_child("w:fldChar").append_attribute("w:fldCharType") = "separate";
    }
    riunisci(separatore, fine);
    xml_node brano = separatore.next_sibling();
    while (brano != fine && !haNome(brano, "w:r"))
        brano = brano.next_sibling();
    // The look comes from the first run of the old result, or from the run of the begin mark when
    // there is none.
    const xml_node aspetto = (brano != fine ? brano : inizio).child("w:rPr");
    // The old run serves again only when it follows the separator directly. With a bookmark in
    // between, a new run goes in front of the bookmark.
    const bool riusabile = brano != fine && brano == separatore.next_sibling();
    const xml_node nuovo = riusabile ? brano : separatore.parent().insert_child_after("w:r", separatore);
    riempiBrano(nuovo, aspetto, testo);
    // Emptying comes last, because the look may still belong to an old run that goes now.
    svuotaTra(nuovo, fine);
}

void CampoWord::cambiaIstruzione(const QString &nuova) const
{
    if (semplice())
        return scriviAttributo(inizio, "w:instr", nuova.toUtf8());
    // The new run goes in first and marks where the emptying starts. Records of fields within the
    // old instruction point to removed runs afterwards, and this record's istruzione keeps the old
    // words.
    xml_node brano = inizio.parent().insert_child_after("w:r", inizio);
    svuotaTra(brano, separatore ? separatore : fine);
    const xml_node codice = brano.append_child("w:instrText");
    scriviAttributo(codice, "xml:space", "preserve");
    codice.text() = nuova.toUtf8().constData();
}

void CampoWord::sciogli() const
{
    xml_node genitore = inizio.parent();
    if (semplice()) {
        for (const xml_node brano : inizio.children("w:r"))
            genitore.insert_copy_before(brano, inizio);
        genitore.remove_child(inizio);
        return;
    }
    // Only the instruction is joined and removed: a result of several paragraphs keeps them, and
    // the end mark is taken from the paragraph it stands in. Without a separator no text stays.
    riunisci(inizio, separatore ? separatore : fine);
    svuotaTra(inizio, separatore ? separatore : fine);
    genitore.remove_child(inizio);
    if (separatore)
        separatore.parent().remove_child(separatore);
    fine.parent().remove_child(fine);
}

QString CampoWord::togliParentesi() const
{
    const auto [prima, dopo] = accanto(*this);
    const QString testo = QString::fromUtf8(prima.text().get());
    const QString seguito = QString::fromUtf8(dopo.text().get());
    if (!testo.endsWith(u'(') || !seguito.startsWith(u')'))
        return {};
    // "Rossi (" has 7 characters: resta starts at 6, the blank brings it to 5, "Rossi" stays and "
    // (" is returned.
    qsizetype resta = testo.size() - 1;
    while (resta > 0 && (testo[resta - 1] == u' ' || testo[resta - 1] == QChar::Nbsp))
        --resta;
    prima.text() = testo.first(resta).toUtf8().constData();
    dopo.text() = seguito.sliced(1).toUtf8().constData();
    return testo.sliced(resta);
}

void CampoWord::rimettiParentesi(const QString &aperta) const
{
    // Adds the closing bracket without looking, so it is meant for a field whose brackets were
    // taken off before. The emptied texts still stand there and are found again.
    const auto [prima, dopo] = accanto(*this);
    prima.text() = (prima.text().get() + aperta.toStdString()).c_str();
    dopo.text() = (")" + std::string(dopo.text().get())).c_str();
}

void preparaCondizioni(xml_node testo)
{
    // A blank must follow the operator. With "<= 18" the shorter "<" is tried first, fails at the
    // "=", and then "<=" matches.
    static const QRegularExpression forma(uR"(^\s*IF\s*"?\s*MERGEFIELD\s[^<>=]+(=|<>|<|>|<=|>=)\s)"_s,
                                          QRegularExpression::CaseInsensitiveOption);
    for (const CampoWord &campo : cercaCampi(testo)) {
        if (campo.tipo() != u"IF")
            continue;
        suUnParagrafo(campo);
        QString istruzione; // with those of the fields within
        // Holds across runs, since a quoted text may be spread over several of them.
        bool citato = false;
        for (xml_node nodo = campo.inizio; nodo && nodo != campo.separatore && nodo != campo.fine;
             nodo = nodo.next_sibling()) {
            istruzione += QString::fromUtf8(nodo.attribute("w:instr").value());
            for (const xml_node codice : nodo.children("w:instrText")) {
                const qsizetype inizio = istruzione.size();
                for (const QChar segno : QString::fromUtf8(codice.text().get())) {
                    // Only straight quotes switch the state, so “M” outside them becomes "M",
                    // while “Lui” within "detto “Lui”" stays rounded.
                    if (segno == u'"' && !istruzione.endsWith(u'\\'))
                        citato = !citato;
                    // Quotes come out rounded when they are typed: Word takes them as well.
                    istruzione += !citato && (segno == u'“' || segno == u'”') ? QChar(u'"') : segno;
                }
                // Just the piece added by this node is written back; the whole string serves the
                // check below.
                codice.text() = istruzione.sliced(inizio).toUtf8().constData();
            }
        }
        if (!forma.match(istruzione).hasMatch())
            throw Errore(
                u"Il modello ha una condizione (campo IF) che non confronta un campo unione: LibreOffice le perde "
                "quando salva. Per il saluto usare il campo EgrGent, che non ha bisogno di condizioni."_s);
    }
}

void separaMarche(xml_node testo)
{
    for (const pugi::xpath_node &trovato : testo.select_nodes(".//w:r[w:fldChar][count(*) - count(w:rPr) > 1]")) {
        xml_node brano = trovato.node();
        const xml_node aspetto = brano.child("w:rPr");
        // The first child behind the properties moves out each time, in front of the old run, so
        // the order stays. A run with begin, instruction and end becomes three with the same look,
        // and the emptied one goes.
        while (const xml_node figlio = aspetto ? aspetto.next_sibling() : brano.first_child()) {
            xml_node nuovo = brano.parent().insert_child_before("w:r", brano);
            if (aspetto)
                nuovo.append_copy(aspetto);
            nuovo.append_move(figlio);
        }
        brano.parent().remove_child(brano);
    }
}

QString testoDi(xml_node nodo)
{
    if (haNome(nodo, "w:t"))
        return QString::fromUtf8(nodo.text().get());
    if (haNome(nodo, "w:br") || haNome(nodo, "w:cr"))
        return u"\n"_s;
    if (haNome(nodo, "w:tab"))
        return u"\t"_s;
    QString testo;
    for (const xml_node figlio : nodo.children()) {
        // Properties must be skipped: the tab stops in a w:pPr are called w:tab too and would be
        // read as tabs.
        if (!haNome(figlio, "w:rPr") && !haNome(figlio, "w:pPr"))
            testo += testoDi(figlio);
    }
    return testo;
}

void riempiBrano(xml_node brano, xml_node aspetto, const QString &testo)
{
    // The copy goes in front and the clearing runs from the back up to it, so an older w:rPr of
    // the run goes as well. With no look given, the run is emptied completely.
    if (aspetto && aspetto.parent() != brano)
        aspetto = brano.prepend_copy(aspetto);
    while (brano.last_child() != aspetto)
        brano.remove_child(brano.last_child());

    QString tratto;
    tratto.reserve(testo.size());
    const auto chiudi = [&](const char *segno) {
        if (!tratto.isEmpty()) {
            xml_node nodo = brano.append_child("w:t");
            nodo.append_attribute("xml:space") = "preserve";
            nodo.text() = tratto.toUtf8().constData();
            tratto.clear();
        }
        if (segno)
            brano.append_child(segno);
    };
    for (qsizetype i = 0; i < testo.size(); ++i) {
        const QChar c = testo[i];
        // "\r\n" gives one break: the "\r" is dropped because "\n" follows it. A lone "\r", even
        // at the very end, gives one too.
        if (c == u'\n' || (c == u'\r' && testo.mid(i + 1, 1) != u"\n"))
            chiudi("w:br");
        else if (c == u'\t')
            chiudi("w:tab");
        else if (c >= u' ' && c < u'\uFFFE') // the others have no place in XML
            tratto += c;
    }
    chiudi(nullptr);
}

std::vector<CampoWord> cercaCampi(xml_node testo)
{
    Ricerca ricerca;
    ricerca.percorri(testo);
    return std::move(ricerca.trovati);
}
