/*
 * Reads and writes the XML parts of Office files and follows the relations between them. Reading
 * checks size and depth before anything else works on the tree; writing gathers the output in
 * pieces. Starting from the package's own list of relations, partePrincipale finds the part with
 * which all other work on a document begins.
 */
#include "platform/documents/office_xml.h"

#include "platform/values/error.h"
#include "platform/values/long_work.h"

using pugi::xml_node;

namespace {

// Those who read a document call themselves for each level of it; no honest one has as many.
struct Profondita : pugi::xml_tree_walker
{
    // Returning false ends the traversal, which leggiXml then reports as a damaged document.
    bool for_each(xml_node &) override { return depth() < 200; }
};

// Gathered in stretches and joined once: a text of many megabytes that grows is copied again and again.
QByteArray scriviDopo(const QByteArray &inizio, xml_node nodo)
{
    struct Scrittore : pugi::xml_writer
    {
        QByteArrayList tratti;
        LavoroLungo lavoro{u"Scrittura del documento"_s};
        void write(const void *dati, size_t lunghezza) override
        {
            lavoro.vaiA();
            tratti.emplace_back(static_cast<const char *>(dati), qsizetype(lunghezza));
        }
    } scrittore;
    scrittore.tratti << inizio;
    nodo.print(scrittore, "", pugi::format_raw | pugi::format_no_declaration, pugi::encoding_utf8);
    return scrittore.tratti.join();
}

} // namespace

pugi::xml_document leggiXml(const QByteArray &testo, const QString &parte)
{
    // As a tree the shortest ones take ten times their length. No honest list or merge has as many.
    constexpr qsizetype elementiMassimi = 20'000'000;
    // Counted in the raw bytes, before the tree takes any memory. Closing tags are subtracted:
    // <a/><b></b> has three "<" and one "</", which makes two elements.
    if (std::ranges::count(testo, '<') - testo.count("</") > elementiMassimi
        || std::ranges::count(testo, '=') > 2 * elementiMassimi) // attributes
        throw Errore(u"Il documento è troppo grande (%1)."_s.arg(parte));
    pugi::xml_document documento;
    Profondita profondita;
    // Empty text fails here as well, so a part that the package lacks, and for which leggi returns
    // nothing, is reported as damaged.
    if (!documento.load_buffer(testo.constData(), size_t(testo.size()), opzioniXml) || !documento.traverse(profondita))
        throw Errore(u"Il documento è danneggiato (%1)."_s.arg(parte));
    return documento;
}

QByteArray scriviXml(const pugi::xml_document &documento)
{
    return scriviDopo("<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?>\n", documento);
}

QByteArray testoXml(xml_node nodo)
{
    return scriviDopo({}, nodo);
}

void scriviAttributo(xml_node nodo, const char *attributo, const QByteArray &valore)
{
    pugi::xml_attribute trovato = nodo.attribute(attributo);
    (trovato ? trovato : nodo.append_attribute(attributo)) = valore.constData();
}

// The new child goes in front of the first child, in document order, whose name is among seguenti.
// A follower missing from that list could end up before it; if none is present, it goes to the
// end.
xml_node figlioPrimaDi(xml_node padre, const char *nome, std::initializer_list<std::string_view> seguenti)
{
    if (const xml_node presente = padre.child(nome))
        return presente;
    for (const xml_node figlio : padre.children()) {
        if (std::ranges::find(seguenti, std::string_view(figlio.name())) != seguenti.end())
            return padre.insert_child_before(nome, figlio);
    }
    return padre.append_child(nome);
}

// An empty name gives "_rels/.rels", the list of the package itself.
QString relazioniDi(const QString &parte)
{
    const qsizetype barra = parte.lastIndexOf(u'/') + 1;
    return parte.left(barra) + u"_rels/"_s + parte.mid(barra) + u".rels"_s;
}

// A target with a leading slash counts from the package's root; others count from the folder of
// da: "../customXml/item1.xml" in word/document.xml becomes customXml/item1.xml.
QString parteIndicata(const QString &da, xml_node relazione)
{
    const QString meta = QString::fromUtf8(valore(relazione, "Target"));
    return meta.startsWith(u'/') ? meta.mid(1) : QDir::cleanPath(da.left(da.lastIndexOf(u'/') + 1) + meta);
}

// Nobody checks here whether chiave is already in the list; the caller must bring a new one.
xml_node aggiungiRelazione(pugi::xml_document &elenco, const QByteArray &chiave, const QByteArray &tipo,
                           const QByteArray &meta)
{
    if (!elenco.document_element()) {
        scriviAttributo(elenco.append_child("Relationships"), "xmlns",
                        "http://schemas.openxmlformats.org/package/2006/relationships");
    }
    const xml_node nuova = elenco.document_element().append_child("Relationship");
    scriviAttributo(nuova, "Id", chiave);
    scriviAttributo(nuova, "Type", spazioRelazioni + '/' + tipo);
    scriviAttributo(nuova, "Target", meta);
    return nuova;
}

QString partePrincipale(const Pacchetto &pacchetto)
{
    const QString relazioni = relazioniDi({});
    const pugi::xml_document documento = leggiXml(pacchetto.leggi(relazioni), relazioni);
    for (const xml_node relazione : documento.document_element().children()) {
        // Only the end is compared, because the strict and the transitional form of the format use
        // different addresses before it.
        if (valore(relazione, "Type").endsWith("/officeDocument"))
            return parteIndicata({}, relazione);
    }
    throw Errore(u"Il documento è danneggiato (%1)."_s.arg(relazioni));
}
