/*
 * Decides which blanks and punctuation between merge fields survive. Each call of incontra gathers
 * the runs since the previous field, and of several stretches between two values only the longest
 * is kept. A stretch stays pending until a value follows it; concludi removes one that waited in
 * vain.
 */
#include "platform/documents/merge_separators.h"

#include "platform/documents/office_xml.h"

using pugi::xml_node;

namespace {

constexpr qsizetype alPiu = 5; // a longer text is a column, or a line to write on

bool separa(const QString &testo)
{
    return testo.size() <= alPiu && std::ranges::all_of(testo, [](QChar c) {
               return (c.isSpace() && c != u'\t' && c != u'\n') || c.isPunct();
           });
}

// A run that holds nothing else than text.
bool soloTesto(xml_node brano)
{
    return std::ranges::all_of(brano.children(),
                               [](xml_node nodo) { return haNome(nodo, "w:t") || haNome(nodo, "w:rPr"); });
}

QString testoDi(const std::vector<xml_node> &brani)
{
    QString testo;
    for (const xml_node brano : brani)
        testo += ::testoDi(brano);
    return testo;
}

void elimina(std::vector<xml_node> &brani)
{
    for (const xml_node brano : std::exchange(brani, {}))
        brano.parent().remove_child(brano);
}

} // namespace

void Punteggiatura::incontra(const CampoWord &campo, bool vuoto)
{
    if (vuoto)
        campo.togliParentesi();
    std::vector<xml_node> stacco;
    xml_node nodo = m_seguito;
    for (; nodo && nodo != campo.inizio; nodo = nodo.next_sibling()) {
        if (haNome(nodo, "w:r") && !soloTesto(nodo))
            break;
        if (haNome(nodo, "w:r"))
            stacco.push_back(nodo);
    }
    const QString testo = testoDi(stacco);
    // «VIA», «CAP» «LOCALITA» with an empty CAP: ", " is pending, then " " is shorter and goes,
    // which leaves "Via Roma, Napoli". Before the first value m_conValore is false, and every
    // stretch goes.
    if (!m_seguito || nodo != campo.inizio || !separa(testo))
        concludi();
    else if (m_conValore && testo.size() > testoDi(m_stacco).size())
        std::swap(stacco, m_stacco), elimina(stacco);
    else
        elimina(stacco);
    if (!vuoto) {
        // Only forgets the runs: they now stand between two values and stay in the text.
        m_stacco.clear();
        m_conValore = true;
    }
    m_seguito = (campo.semplice() ? campo.inizio : campo.fine).next_sibling();
}

void Punteggiatura::concludi()
{
    elimina(m_stacco);
    m_seguito = {};
    m_conValore = false;
}
