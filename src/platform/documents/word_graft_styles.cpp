/*
 * Brings over the styles and lists that a grafted block names, and answers with the id under which
 * the target knows them. A style is settled from its base upwards: stile keeps the id where the
 * target has the same style on the same base, else portaStile adds a copy under a free name. A
 * style without a base is also given what the source's defaults would have said. Each list gets a
 * number of its own, so that it counts from its start again. What has been settled is kept by old
 * id in maps of this graft, and brought styles also in the target's m_portate.
 */
#include "platform/documents/word_graft.h"

using pugi::xml_node;

namespace {

const QString stili = u"word/styles.xml"_s;
const QString elenchi = u"word/numbering.xml"_s;

} // namespace

QByteArray Innesto::stile(const QByteArray &id)
{
    const auto noto = m_stiliNuovi.find(id);
    if (noto != m_stiliNuovi.end())
        return noto->second;
    const xml_node suo = m_stili.document_element().find_child_by_attribute("w:styleId", id.constData());
    xml_node radice = m_in.apri(stili).document_element();
    if (!suo)
        return id;
    // Noted before the base is looked up: styles based on each other in a ring find this entry and
    // the recursion ends.
    m_stiliNuovi[id] = id;
    const QByteArray base = valore(suo.child("w:basedOn"));
    const QByteArray nuovaBase = base.isEmpty() ? base : stile(base);
    // The same text means another look over another base. A style without a base rests on the
    // document's defaults, so those must be the same instead.
    const bool stessaBase = base.isEmpty() ? m_stessiPredefiniti : nuovaBase == base;
    const xml_node nostro = radice.find_child_by_attribute("w:styleId", id.constData());
    if (nostro && stessaBase && testoXml(nostro) == testoXml(suo))
        return id;
    // An earlier document may have brought the same one.
    QString &portato = m_in.m_portate[testoXml(suo) + nuovaBase];
    // m_portate belongs to the target and outlives this graft. The new base is part of the key,
    // because equal text over two bases makes two styles.
    if (portato.isEmpty())
        portato = QString::fromUtf8(portaStile(suo, nuovaBase));
    return m_stiliNuovi[id] = portato.toUtf8();
}

// A copy under a name that is still free.
QByteArray Innesto::portaStile(xml_node suo, const QByteArray &base)
{
    xml_node radice = m_in.apri(stili).document_element();
    const QByteArray id = valore(suo, "w:styleId");
    QByteArray nuovo = id;
    QByteArray nome = valore(suo.child("w:name"));
    // If "Nota" is taken, the copy becomes "Nota_2" with the name "Nota 2", then "Nota_3"; a free
    // id keeps both id and name.
    for (int numero = 2; radice.find_child_by_attribute("w:styleId", nuovo.constData()); ++numero) {
        nuovo = id + '_' + QByteArray::number(numero);
        nome = valore(suo.child("w:name")) + ' ' + QByteArray::number(numero);
    }
    xml_node copia = radice.append_copy(suo);
    scriviAttributo(copia, "w:styleId", nuovo);
    scriviAttributo(copia, "w:customStyle", "1");
    scriviAttributo(copia.child("w:name"), "w:val", nome);
    // The target has its own default style, and a second one would compete with it. Link and next
    // go too, as they hold ids of the source that nobody has translated.
    copia.remove_attribute("w:default");
    copia.remove_child("w:link");
    copia.remove_child("w:next");
    if (!base.isEmpty())
        scriviAttributo(copia.child("w:basedOn"), "w:val", base);
    else if (valore(copia, "w:type") == "paragraph")
        rendiEsplicito(copia);
    // The number in the copy still means a list of the source, so it is exchanged for one of the
    // target.
    if (const xml_node numero = copia.child("w:pPr").child("w:numPr").child("w:numId"))
        scriviAttributo(numero, "w:val", elenco(valore(numero)));
    return nuovo;
}

// A first style leaves to the document's defaults what it does not say; the target has others.
void Innesto::rendiEsplicito(xml_node stile) const
{
    const xml_node predefiniti = m_stili.document_element().child("w:docDefaults");
    // The schema fixes the order of the children: the names given here are those that may only
    // come after the new element.
    xml_node forma = figlioPrimaDi(stile, "w:pPr", {"w:rPr", "w:tblPr", "w:trPr", "w:tcPr", "w:tblStylePr"});
    if (!forma.child("w:spacing")) {
        xml_node spazio = figlioPrimaDi(forma, "w:spacing",
                                        {"w:ind", "w:contextualSpacing", "w:mirrorIndents", "w:suppressOverlap", "w:jc",
                                         "w:textDirection", "w:textAlignment", "w:textboxTightWrap", "w:outlineLvl"});
        const xml_node suo = predefiniti.child("w:pPrDefault").child("w:pPr").child("w:spacing");
        // Used where the source's defaults are silent too: no space around, and 240 with "auto" is
        // single line spacing.
        const std::pair<const char *, const char *> misure[]{
            {"w:before", "0"}, {"w:after", "0"}, {"w:line", "240"}, {"w:lineRule", "auto"}};
        for (const auto &[nome, valore] : misure)
            spazio.append_attribute(nome) = suo.attribute(nome).as_string(valore);
    }
    xml_node aspetto = figlioPrimaDi(stile, "w:rPr", {"w:tblPr", "w:trPr", "w:tcPr", "w:tblStylePr"});
    const xml_node suo = predefiniti.child("w:rPrDefault").child("w:rPr");
    if (!aspetto.child("w:rFonts")) {
        if (const xml_node caratteri = suo.child("w:rFonts"))
            aspetto.prepend_copy(caratteri);
        else
            scriviAttributo(aspetto.prepend_child("w:rFonts"), "w:ascii", "Times New Roman");
    }
    // Sizes count half points, so "20" is 10 points.
    if (!aspetto.child("w:sz"))
        aspetto.append_child("w:sz").append_attribute("w:val") = suo.child("w:sz").attribute("w:val").as_string("20");
}

QByteArray Innesto::elenco(const QByteArray &id)
{
    if (id == "0" || id.isEmpty()) // "0" takes a paragraph out of its list
        return id;
    // Kept for this graft alone: the paragraphs of one list stay together, while the next
    // document's list gets a new number. The reference stays good, since a std::map does not move
    // its entries.
    QByteArray &nuovo = m_elenchiNuovi[id];
    if (!nuovo.isEmpty())
        return nuovo;
    // A target without lists takes the source's whole part. Its forms are then found as equal
    // below, and only the new w:num is added.
    if (!m_in.m_pacchetto.contiene(elenchi)) {
        m_in.aggiungiParte(elenchi, m_pacchetto.leggi(elenchi),
                           "application/vnd.openxmlformats-officedocument.wordprocessingml.numbering+xml");
        m_in.relazione("http://schemas.openxmlformats.org/officeDocument/2006/relationships/numbering",
                       '/' + elenchi.toUtf8(), false);
    }
    xml_node nostri = m_in.apri(elenchi).document_element();
    const xml_node suoi = m_stessoModello ? nostri : m_elenchi.document_element();
    const xml_node suo = suoi.find_child_by_attribute("w:num", "w:numId", id.constData());
    QByteArray forma = valore(suo.child("w:abstractNumId"));
    const xml_node suaForma = suoi.find_child_by_attribute("w:abstractNum", "w:abstractNumId", forma.constData());
    // Without a form there is nothing to number by, so the paragraph leaves its list.
    if (!suaForma)
        return nuovo = "0";

    const auto massimo = [&](const char *tipo, const char *chiave) {
        int numero = 0;
        for (const xml_node figlio : nostri.children(tipo))
            numero = std::max(numero, figlio.attribute(chiave).as_int());
        return qint64(numero); // one more must fit
    };
    const auto uguale = [&](xml_node nodo) {
        return haNome(nodo, "w:abstractNum") && testoXml(nodo) == testoXml(suaForma);
    };
    // An equal form has the same w:abstractNumId, so forma can stay as it is. Otherwise the copy
    // gets the next number: with 7 as the highest, it becomes 8.
    if (!m_stessoModello && !nostri.find_child(uguale)) {
        forma = QByteArray::number(massimo("w:abstractNum", "w:abstractNumId") + 1);
        // All forms must stand before the first w:num.
        const xml_node primo = nostri.child("w:num");
        scriviAttributo(primo ? nostri.insert_copy_before(suaForma, primo) : nostri.append_copy(suaForma),
                        "w:abstractNumId", forma);
    }
    nuovo = QByteArray::number(massimo("w:num", "w:numId") + 1);
    // This element may only stand last, behind the w:num that is about to be appended.
    nostri.remove_child("w:numIdMacAtCleanup");
    xml_node numero = nostri.append_child("w:num");
    scriviAttributo(numero, "w:numId", nuovo);
    scriviAttributo(numero.append_child("w:abstractNumId"), "w:val", forma);
    // Lists that share a form go on counting from one another in Word. Only a start given for each
    // level makes the new one begin again.
    for (const xml_node livello : suaForma.children("w:lvl")) {
        // This list may begin elsewhere than its form, or look different.
        const QByteArray quale = valore(livello, "w:ilvl");
        const xml_node sua = suo.find_child_by_attribute("w:lvlOverride", "w:ilvl", quale.constData());
        xml_node inizio = sua ? numero.append_copy(sua) : numero.append_child("w:lvlOverride");
        scriviAttributo(inizio, "w:ilvl", quale);
        // The start comes from the level that the list itself redefines, else from the form, else
        // it is 1. If the form says 1 and the list's own level says 5, it is 5. It goes first,
        // since w:startOverride must precede w:lvl.
        if (!inizio.child("w:startOverride")) {
            inizio.prepend_child("w:startOverride").append_attribute("w:val") =
                (sua.child("w:lvl") ? sua.child("w:lvl") : livello).child("w:start").attribute("w:val").as_string("1");
        }
    }
    return nuovo;
}
