/*
 * Copies blocks of one Word document into another and translates what they refer to: styles,
 * lists, pictures and other parts. Each block is copied first and then adapted from the innermost
 * element outwards, so the source stays as it was. When both come from the same template, style
 * names and relation keys already mean the same and stay untouched. Otherwise a relation brings
 * its part along, with the parts that one needs in turn, and the target remembers them by content
 * for later documents.
 */
#include "platform/documents/word_graft.h"

#include "platform/values/error.h"

using pugi::xml_node;

namespace {

const QString stili = u"word/styles.xml"_s;
const QString tipi = u"[Content_Types].xml"_s;

// Marks that would stand twice in the target, or point to nothing there.
constexpr std::array<std::string_view, 5> superflui{"w:bookmarkStart", "w:bookmarkEnd", "w:commentRangeStart",
                                                    "w:commentRangeEnd", "w:commentReference"};

// Two parts with the same print are the same, whatever they are called and whatever they point to.
QByteArray impronta(const Pacchetto &pacchetto, const QString &parte)
{
    // Hashes the content, then the keys and types of its relations, and for each relation the
    // outside address or the print of the part it leads to. Part names don't enter into it, so a
    // renamed copy keeps its print.
    QCryptographicHash somma(QCryptographicHash::Sha1);
    somma.addData(pacchetto.leggi(parte));
    if (const QString nome = relazioniDi(parte); pacchetto.contiene(nome)) {
        const pugi::xml_document relazioni = leggiXml(pacchetto.leggi(nome), nome);
        for (const xml_node relazione : relazioni.document_element().children()) {
            somma.addData(valore(relazione, "Id") + valore(relazione, "Type"));
            somma.addData(esterna(relazione) ? valore(relazione, "Target")
                                             : impronta(pacchetto, parteIndicata(parte, relazione)));
        }
    }
    return somma.result();
}

QByteArray tipoContenuto(const Pacchetto &pacchetto, const QString &parte)
{
    const pugi::xml_document documento = leggiXml(pacchetto.leggi(tipi), tipi);
    const xml_node radice = documento.document_element();
    const QByteArray nome = '/' + parte.toUtf8();
    // An entry for the part itself goes before the one for its extension: word/media/image1.png is
    // looked up as "/word/media/image1.png" first, then as "png".
    if (const xml_node singolo = radice.find_child_by_attribute("Override", "PartName", nome.constData()))
        return valore(singolo, "ContentType");
    const QByteArray estensione = QFileInfo(parte).suffix().toUtf8();
    return valore(radice.find_child_by_attribute("Default", "Extension", estensione.constData()), "ContentType");
}

xml_node predefinito(xml_node radice)
{
    return radice.find_child([](xml_node stile) {
        return valore(stile, "w:type") == "paragraph" && stile.attribute("w:default").as_bool();
    });
}

// What the source's root knows of names and their meaning, the target's root must know too.
void aggiungiNomi(xml_node in, xml_node da)
{
    // Namespace declarations are attributes for pugixml and come along here. A name that both
    // roots have keeps the target's value.
    for (const pugi::xml_attribute nome : da.attributes()) {
        if (!in.attribute(nome.name()))
            in.append_copy(nome);
    }
    // The prefixes of both lists are joined: "w14" and "w14 wp14" give "w14 wp14". They must be
    // declared on the same root, which the loop above has seen to.
    QByteArrayList trascurabili = valore(in, "mc:Ignorable").split(' ');
    for (const QByteArray &nome : valore(da, "mc:Ignorable").split(' ')) {
        if (!trascurabili.contains(nome))
            trascurabili << nome;
    }
    if (const QByteArray insieme = trascurabili.join(' ').trimmed(); !insieme.isEmpty())
        scriviAttributo(in, "mc:Ignorable", insieme);
}

} // namespace

Innesto::Innesto(DocumentoWord &in, const DocumentoWord &da)
    : m_in(in), m_da(da), m_stessoModello(da.m_aperte.empty() && in.m_pacchetto.comprende(da.m_pacchetto))
{
    // The source's package, styles, lists and relations stay unloaded in this case, so code that
    // needs them must ask for m_stessoModello first.
    if (m_stessoModello)
        return;
    // Taken with the source's changed parts, not as they were read from its file.
    m_pacchetto = da.pacchetto();
    const auto leggi = [&](const QString &parte) {
        return m_pacchetto.contiene(parte) ? leggiXml(m_pacchetto.leggi(parte), parte) : pugi::xml_document();
    };
    m_relazioni = leggi(relazioniDi(da.m_parte));
    m_stili = leggi(stili);
    m_elenchi = leggi(u"word/numbering.xml"_s);
    m_stessiPredefiniti = testoXml(m_stili.document_element().child("w:docDefaults"))
                          == testoXml(in.apri(stili).document_element().child("w:docDefaults"));
    // The prefixes must be known to the root before blocks that use them are copied in.
    aggiungiNomi(in.m_documento.document_element(), da.m_documento.document_element());
}

xml_node Innesto::copia(xml_node blocco, xml_node prima)
{
    const xml_node nuovo = prima.parent().insert_copy_before(blocco, prima);
    adatta(nuovo);
    return nuovo;
}

void Innesto::adatta(xml_node nodo)
{
    for (xml_node figlio = nodo.first_child(); figlio;) {
        // Taken before the child may be removed.
        const xml_node seguente = figlio.next_sibling();
        if (std::ranges::find(superflui, std::string_view(figlio.name())) != superflui.end())
            nodo.remove_child(figlio);
        else
            adatta(figlio);
        figlio = seguente;
    }
    if (haNome(nodo, "w:footnoteReference") || haNome(nodo, "w:endnoteReference"))
        throw Errore(u"Un documento con note a piè di pagina non può essere unito ad altri."_s);
    // These keys must be unique within a document and may be absent, so a copy goes without.
    nodo.remove_attribute("w14:paraId");
    // The counter belongs to the target and goes on from one graft to the next, so two copies of a
    // picture get different numbers.
    if (haNome(nodo, "wp:docPr"))
        nodo.attribute("id") = ++m_in.m_disegni;
    else if (haNome(nodo, "w:numId"))
        scriviAttributo(nodo, "w:val", elenco(valore(nodo)));
    if (!m_stessoModello)
        adattaRiferimenti(nodo);
}

void Innesto::adattaRiferimenti(xml_node nodo)
{
    for (pugi::xml_attribute attributo : nodo.attributes()) {
        if (QByteArrayView(attributo.name()).startsWith("r:"))
            attributo = relazione(attributo.value()).constData();
    }
    if (haNome(nodo, "w:pStyle") || haNome(nodo, "w:rStyle") || haNome(nodo, "w:tblStyle"))
        scriviAttributo(nodo, "w:val", stile(valore(nodo)));
    // A paragraph without a style has the source's first one, which may look different here.
    if (haNome(nodo, "w:p") && !nodo.child("w:pPr").child("w:pStyle")) {
        // Children are adapted before their paragraph, so a w:pStyle added here is already
        // translated and doesn't pass through stile() a second time.
        const QByteArray suo = stile(valore(predefinito(m_stili.document_element()), "w:styleId"));
        if (suo != valore(predefinito(m_in.apri(stili).document_element()), "w:styleId")) {
            xml_node forma = nodo.child("w:pPr");
            if (!forma)
                forma = nodo.prepend_child("w:pPr");
            // Word's schema wants w:pStyle as the first element of w:pPr, and w:pPr as the first
            // of the paragraph.
            scriviAttributo(forma.prepend_child("w:pStyle"), "w:val", suo);
        }
    }
}

QByteArray Innesto::relazione(const QByteArray &id)
{
    // Empty means not translated yet; later uses of the same key get the first answer.
    QByteArray &nuova = m_relazioniNuove[id];
    if (!nuova.isEmpty())
        return nuova;
    const xml_node vecchia = m_relazioni.document_element().find_child_by_attribute("Id", id.constData());
    // A key that the source doesn't know is kept as it is.
    if (!vecchia)
        return nuova = id;
    const bool fuori = esterna(vecchia);
    // An address outside is taken over unchanged. A part is named from the root of the package,
    // with a leading slash, so the folder of the part that refers to it doesn't matter.
    const QByteArray meta =
        fuori ? valore(vecchia, "Target") : '/' + portaParte(parteIndicata(m_da.m_parte, vecchia)).toUtf8();
    return nuova = m_in.relazione(valore(vecchia, "Type"), meta, fuori);
}

QString Innesto::portaParte(const QString &parte)
{
    // Looked up by content: a logo that comes with many letters is stored once, even when their
    // parts have different names.
    QString &portata = m_in.m_portate[impronta(m_pacchetto, parte)];
    if (!portata.isEmpty())
        return portata;
    if (m_in.m_pacchetto.contiene(parte) && impronta(m_in.m_pacchetto, parte) == impronta(m_pacchetto, parte))
        return portata = parte;

    const qsizetype barra = parte.lastIndexOf(u'/') + 1;
    QString nuova = parte;
    // The old name is tried first. If word/media/image1.png is taken by another picture,
    // word/media/2_image1.png follows, then 3_image1.png.
    for (int numero = 2; m_in.m_pacchetto.contiene(nuova); ++numero)
        nuova = parte.left(barra) + QString::number(numero) + u'_' + parte.mid(barra);
    m_in.aggiungiParte(nuova, m_pacchetto.leggi(parte), tipoContenuto(m_pacchetto, parte));
    if (const QString nome = relazioniDi(parte); m_pacchetto.contiene(nome)) {
        pugi::xml_document relazioni = leggiXml(m_pacchetto.leggi(nome), nome);
        for (const xml_node relazione : relazioni.document_element().children()) {
            // The parts it needs are carried first, as their names here may differ. The relation's
            // own key stays, because the content just copied refers to it.
            if (!esterna(relazione))
                scriviAttributo(relazione, "Target", '/' + portaParte(parteIndicata(parte, relazione)).toUtf8());
        }
        m_in.m_pacchetto.scrivi(relazioniDi(nuova), scriviXml(relazioni));
    }
    // Filed under the print of the source's part, which is what the next call looks up.
    return m_in.m_portate[impronta(m_pacchetto, parte)] = nuova;
}
