#include "platform/documents/word_writer.h"

#include "platform/documents/office_xml.h"
#include "platform/documents/word_fields.h"
#include "platform/values/long_work.h"

using pugi::xml_node;
using namespace Word;

namespace {

const QString campoVuoto(5, u'\u2002'); // as Word shows one

QByteArray nomeDi(Qt::Alignment allineamento)
{
    if (allineamento & Qt::AlignJustify)
        return "both";
    return allineamento & Qt::AlignHCenter ? "center" : allineamento & Qt::AlignRight ? "right" : "left";
}

xml_node nuovoBrano(xml_node paragrafo, const Brano &brano)
{
    xml_node nodo = paragrafo.append_child("w:r");
    completaAspetto(nodo.append_child("w:rPr"), brano);
    return nodo;
}

void scriviTesto(xml_node paragrafo, const Brano &brano, const QString &testo)
{
    const xml_node nodo = nuovoBrano(paragrafo, brano);
    riempiBrano(nodo, nodo.child("w:rPr"), testo);
}

// What makes a field a form field. Returns its instruction.
QString descriviModulo(xml_node dati, const Brano &brano)
{
    aggiungi(dati, "w:name", {{"w:val", brano.testo.toUtf8()}});
    aggiungi(dati, "w:enabled");
    if (brano.tipo == Brano::Campo) {
        aggiungi(dati, "w:textInput");
        return u"FORMTEXT"_s;
    }
    if (brano.tipo == Brano::Casella) {
        aggiungi(aggiungi(dati, "w:checkBox"), "w:sizeAuto");
        return u"FORMCHECKBOX"_s;
    }
    const xml_node lista = aggiungi(dati, "w:ddList");
    for (const QString &voce : brano.voci.isEmpty() ? QStringList{u'{' + brano.testo + u'}'} : brano.voci)
        aggiungi(lista, "w:listEntry", {{"w:val", voce.toUtf8()}});
    return u"FORMDROPDOWN"_s;
}

void scriviCampo(xml_node paragrafo, const Brano &brano)
{
    const auto marca = [&](const char *tipo) {
        return aggiungi(nuovoBrano(paragrafo, brano), "w:fldChar", {{"w:fldCharType", tipo}});
    };
    const xml_node inizio = marca("begin");
    const QString istruzione =
        brano.tipo == Brano::Istruzione ? brano.testo : descriviModulo(aggiungi(inizio, "w:ffData"), brano);
    aggiungi(nuovoBrano(paragrafo, brano), "w:instrText", {{"xml:space", "preserve"}}).text() =
        QString(u' ' + istruzione + u' ').toUtf8().constData();
    marca("separate");
    if (brano.tipo == Brano::Campo || brano.tipo == Brano::Istruzione)
        scriviTesto(paragrafo, brano, brano.voci.value(0, brano.tipo == Brano::Campo ? campoVuoto : QString()));
    marca("end");
}

void scriviForma(xml_node forma, const Paragrafo &paragrafo)
{
    if (paragrafo.unito)
        aggiungi(forma, "w:keepNext");
    if (paragrafo.nuovaPagina)
        aggiungi(forma, "w:pageBreakBefore");
    if (paragrafo.filo)
        aggiungi(aggiungi(forma, "w:pBdr"), "w:bottom", {{"w:val", "single"}, {"w:sz", "4"}, {"w:space", "4"}});
    for (const auto &[posizione, allineamento] : paragrafo.tabulazioni) {
        aggiungi(figlioPrimaDi(forma, "w:tabs", {}), "w:tab",
                 {{"w:val", nomeDi(allineamento)}, {"w:pos", ventesimi(posizione)}});
    }
    aggiungi(forma, "w:spacing", {{"w:before", ventesimi(paragrafo.prima)}, {"w:after", ventesimi(paragrafo.dopo)}});
    aggiungi(forma, "w:ind", {{"w:left", ventesimi(paragrafo.rientro)}});
    aggiungi(forma, "w:jc", {{"w:val", nomeDi(paragrafo.allineamento)}});
    if (!paragrafo.brani.empty())
        completaAspetto(aggiungi(forma, "w:rPr"), paragrafo.brani.back());
}

void scriviForma(xml_node forma, const Tabella &tabella)
{
    aggiungi(forma, "w:tblW", {{"w:w", "0"}, {"w:type", "auto"}});
    if (tabella.bordi) {
        const xml_node bordi = aggiungi(forma, "w:tblBorders");
        for (const char *lato : {"w:top", "w:left", "w:bottom", "w:right", "w:insideH", "w:insideV"})
            aggiungi(bordi, lato, {{"w:val", "single"}, {"w:sz", "4"}});
    }
    aggiungi(forma, "w:tblLayout", {{"w:type", "fixed"}});
    const xml_node margini = aggiungi(forma, "w:tblCellMar");
    for (const char *lato : {"w:left", "w:right"})
        aggiungi(margini, lato, {{"w:w", ventesimi(tabella.bordi ? 1.5 : 0)}, {"w:type", "dxa"}});
}

class Scrittore
{
public:
    void scrivi(xml_node dove, const std::vector<Blocco> &blocchi)
    {
        for (const Blocco &blocco : blocchi)
            std::visit([&](const auto &quale) { scrivi(dove, quale); }, blocco);
        chiudi(dove);
    }

private:
    // Every text and every cell ends with a paragraph; this one takes no room.
    void chiudi(xml_node dove)
    {
        if (!haNome(dove.last_child(), "w:p"))
            completaAspetto(aggiungi(aggiungi(aggiungi(dove, "w:p"), "w:pPr"), "w:rPr"), {.corpo = 1});
    }

    void scrivi(xml_node dove, const Paragrafo &paragrafo, bool grassetto = false)
    {
        const xml_node nodo = aggiungi(dove, "w:p");
        scriviForma(aggiungi(nodo, "w:pPr"), paragrafo);
        for (Brano brano : paragrafo.brani) {
            brano.grassetto |= grassetto;
            if (brano.tipo == Brano::Testo) {
                scriviTesto(nodo, brano, brano.testo);
            } else if (brano.tipo == Brano::Segnalibro) {
                const QByteArray numero = QByteArray::number(++m_segnalibri);
                aggiungi(nodo, "w:bookmarkStart", {{"w:id", numero}, {"w:name", brano.testo.toUtf8()}});
                if (const QString testo = brano.voci.value(0); !testo.isEmpty())
                    scriviTesto(nodo, brano, testo);
                aggiungi(nodo, "w:bookmarkEnd", {{"w:id", numero}});
            } else {
                scriviCampo(nodo, brano);
            }
        }
    }

    void scrivi(xml_node dove, const Tabella &tabella)
    {
        const xml_node nodo = aggiungi(dove, "w:tbl");
        scriviForma(aggiungi(nodo, "w:tblPr"), tabella);
        const xml_node colonne = aggiungi(nodo, "w:tblGrid");
        for (const double larghezza : tabella.larghezze)
            aggiungi(colonne, "w:gridCol", {{"w:w", ventesimi(larghezza)}});
        LavoroLungo lavoro(u"Scrittura del documento"_s, int(tabella.righe.size()));
        for (int fatte = 0; const auto &celle : tabella.righe) {
            lavoro.vaiA(fatte++);
            scriviRiga(aggiungi(nodo, "w:tr"), tabella, celle);
        }
    }

    void scriviRiga(xml_node riga, const Tabella &tabella, const std::vector<Tabella::Cella> &celle)
    {
        const bool intestazione = tabella.intestata && &celle == &tabella.righe.front();
        const xml_node forma = aggiungi(riga, "w:trPr");
        if (tabella.altezza > 0)
            aggiungi(forma, "w:trHeight", {{"w:val", ventesimi(tabella.altezza)}, {"w:hRule", "exact"}});
        if (intestazione)
            aggiungi(forma, "w:tblHeader");
        for (size_t i = 0; i < tabella.larghezze.size(); ++i) {
            const xml_node cella = aggiungi(riga, "w:tc");
            aggiungi(aggiungi(cella, "w:tcPr"), "w:tcW", {{"w:w", ventesimi(tabella.larghezze[i])}, {"w:type", "dxa"}});
            for (size_t n = 0; i < celle.size() && n < celle[i].size(); ++n)
                scrivi(cella, celle[i][n], intestazione);
            chiudi(cella);
        }
    }

    int m_segnalibri = 0;
};

void scriviSezione(xml_node sezione, const Documento &documento)
{
    constexpr double dalBordo = 12; // where heading and footer begin
    if (!documento.testata.empty())
        aggiungi(sezione, "w:headerReference", {{"w:type", "default"}, {"r:id", "header"}});
    if (!documento.piede.empty())
        aggiungi(sezione, "w:footerReference", {{"w:type", "default"}, {"r:id", "footer"}});
    const double larghezza = documento.pagina.width();
    const double altezza = documento.pagina.height();
    aggiungi(sezione, "w:pgSz",
             {{"w:w", ventesimi(larghezza)},
              {"w:h", ventesimi(altezza)},
              {"w:orient", larghezza > altezza ? "landscape" : "portrait"}});
    aggiungi(sezione, "w:pgMar",
             {{"w:top", ventesimi(documento.margini.top())},
              {"w:right", ventesimi(documento.margini.right())},
              {"w:bottom", ventesimi(documento.margini.bottom())},
              {"w:left", ventesimi(documento.margini.left())},
              {"w:header", ventesimi(dalBordo)},
              {"w:footer", ventesimi(dalBordo)},
              {"w:gutter", "0"}});
}

void scriviStili(xml_node stili, const Documento &documento)
{
    const xml_node aspetto = aggiungi(aggiungi(aggiungi(stili, "w:docDefaults"), "w:rPrDefault"), "w:rPr");
    const QByteArray carattere = documento.carattere.toUtf8();
    aggiungi(aspetto, "w:rFonts", {{"w:ascii", carattere}, {"w:hAnsi", carattere}, {"w:cs", carattere}});
    aggiungi(aspetto, "w:lang", {{"w:val", "it-IT"}});
    completaAspetto(aspetto, {.corpo = documento.corpo});
    aggiungi(aggiungi(stili, "w:style", {{"w:type", "paragraph"}, {"w:default", "1"}, {"w:styleId", "Normal"}}),
             "w:name", {{"w:val", "Normal"}});
}

// The parts of a new file, with the lists that name them.
class Parti
{
public:
    Parti()
    {
        aggiungi(m_tipi, "Types", {{"xmlns", "http://schemas.openxmlformats.org/package/2006/content-types"}});
        aggiungi(m_tipi.first_child(), "Default",
                 {{"Extension", "rels"}, {"ContentType", "application/vnd.openxmlformats-package.relationships+xml"}});
    }

    xml_node nuova(const QByteArray &nome, const char *radice)
    {
        const bool principale = nome == "document";
        const QByteArray tipo = "application/vnd.openxmlformats-officedocument.wordprocessingml." + nome;
        aggiungi(m_tipi.first_child(), "Override",
                 {{"PartName", "/word/" + nome + ".xml"}, {"ContentType", tipo + (principale ? ".main+xml" : "+xml")}});
        if (principale)
            aggiungiRelazione(m_parti[relazioniDi({})], nome, "officeDocument", "word/document.xml");
        else
            aggiungiRelazione(m_parti[relazioniDi(u"word/document.xml"_s)], nome, nome, nome + ".xml");
        return aggiungi(m_parti[u"word/%1.xml"_s.arg(QString::fromLatin1(nome))], radice,
                        {{"xmlns:w", "http://schemas.openxmlformats.org/wordprocessingml/2006/main"},
                         {"xmlns:r", spazioRelazioni}});
    }

    Pacchetto pacchetto() const
    {
        Pacchetto finito;
        finito.scrivi(u"[Content_Types].xml"_s, scriviXml(m_tipi));
        for (const auto &[nome, parte] : m_parti)
            finito.scrivi(nome, scriviXml(parte));
        return finito;
    }

private:
    pugi::xml_document m_tipi;
    std::map<QString, pugi::xml_document> m_parti;
};

} // namespace

QByteArray Word::ventesimi(double millimetri)
{
    return QByteArray::number(qRound(millimetri * 1440 / 25.4));
}

xml_node Word::aggiungi(xml_node padre, const char *nome,
                        std::initializer_list<std::pair<const char *, QByteArray>> attributi)
{
    xml_node nodo = padre.append_child(nome);
    for (const auto &[attributo, valore] : attributi)
        nodo.append_attribute(attributo) = valore.constData();
    return nodo;
}

void Tabella::aggiungi(const QStringList &testi, Qt::Alignment allineamento)
{
    std::vector<Cella> &riga = righe.emplace_back();
    for (const QString &testo : testi)
        riga.push_back({Paragrafo{{Brano{testo}}, allineamento}});
}

void Word::completaAspetto(xml_node aspetto, const Brano &brano)
{
    // The order of a look's elements is fixed.
    static constexpr std::string_view ordine[]{"w:rStyle",   "w:rFonts", "w:b",         "w:bCs",       "w:i",
                                               "w:iCs",      "w:caps",   "w:smallCaps", "w:strike",    "w:noProof",
                                               "w:vanish",   "w:color",  "w:spacing",   "w:w",         "w:kern",
                                               "w:position", "w:sz",     "w:szCs",      "w:highlight", "w:u"};
    const auto scrivi = [&aspetto](const char *nome, const QByteArray &valore) {
        aspetto.remove_child(nome);
        const auto posto = std::ranges::find(ordine, nome);
        const xml_node seguente =
            aspetto.find_child([&](xml_node altro) { return std::ranges::find(ordine, altro.name()) > posto; });
        scriviAttributo(seguente ? aspetto.insert_child_before(nome, seguente) : aspetto.append_child(nome), "w:val",
                        valore);
    };
    if (brano.grassetto)
        scrivi("w:b", "1");
    if (brano.corsivo)
        scrivi("w:i", "1");
    if (brano.corpo > 0)
        scrivi("w:sz", QByteArray::number(qRound(brano.corpo * 2)));
    if (brano.sottolineato)
        scrivi("w:u", "single");
}

Pacchetto Word::pacchetto(const Documento &documento)
{
    Parti parti;
    Scrittore scrittore;
    const xml_node corpo = aggiungi(parti.nuova("document", "w:document"), "w:body");
    scrittore.scrivi(corpo, documento.testo);
    scriviSezione(aggiungi(corpo, "w:sectPr"), documento);
    if (!documento.testata.empty())
        scrittore.scrivi(parti.nuova("header", "w:hdr"), documento.testata);
    if (!documento.piede.empty())
        scrittore.scrivi(parti.nuova("footer", "w:ftr"), documento.piede);
    scriviStili(parti.nuova("styles", "w:styles"), documento);
    aggiungi(aggiungi(parti.nuova("settings", "w:settings"), "w:compat"), "w:compatSetting",
             {{"w:name", "compatibilityMode"}, {"w:uri", "http://schemas.microsoft.com/office/word"}, {"w:val", "15"}});
    return parti.pacchetto();
}
