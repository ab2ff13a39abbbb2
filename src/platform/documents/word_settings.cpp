/*
 * Works on what surrounds the text: the names of the parts, the settings of the document and its
 * link to a data source. Settings are written through nuovaImpostazione, which replaces an old
 * element and finds the place that the fixed order demands. collega writes the link for a mail
 * merge in a form for Word and one for LibreOffice, then adapts the fields in the body to what
 * LibreOffice leaves out. disponiParti gives numbered parts their usual names.
 */
#include "platform/documents/word_document.h"

#include "platform/documents/data_source.h"
#include "platform/documents/office_xml.h"
#include "platform/documents/word_fields.h"

using pugi::xml_node;

namespace {

// The first elements of the settings: their order is fixed.
constexpr std::string_view ordine =
    " w:writeProtection w:view w:zoom w:removePersonalInformation w:removeDateAndTime "
    "w:doNotDisplayPageBoundaries w:displayBackgroundShape w:printPostScriptOverText "
    "w:printFractionalCharacterWidth w:printFormsData w:embedTrueTypeFonts w:embedSystemFonts "
    "w:saveSubsetFonts w:saveFormsData w:mirrorMargins w:alignBordersAndEdges "
    "w:bordersDoNotSurroundHeader w:bordersDoNotSurroundFooter w:gutterAtTop w:hideSpellingErrors "
    "w:hideGrammaticalErrors w:activeWritingStyle w:proofState w:formsDesign w:attachedTemplate "
    "w:linkStyles w:stylePaneFormatFilter w:stylePaneSortMethod w:documentType w:mailMerge "
    "w:revisionView w:trackRevisions w:doNotTrackMoves w:doNotTrackFormatting w:documentProtection ";

// The place is an offset in the text and serves only for comparing. The blanks on both sides make
// whole names match. A name not listed gives npos, the greatest value, and so comes after all
// listed ones.
size_t posto(const std::string &nome)
{
    return ordine.find(' ' + nome + ' ');
}

// Word reads the first, LibreOffice the second.
void scriviInterrogazioni(xml_node unione, const QString &perWord, const QString &perLibreOffice)
{
    xml_node scelta = unione.append_child("mc:AlternateContent");
    // Requires names a prefix, which must be declared where it is used, so both namespaces are
    // declared right here instead of relying on the root.
    scriviAttributo(scelta, "xmlns:mc", "http://schemas.openxmlformats.org/markup-compatibility/2006");
    scriviAttributo(scelta, "xmlns:w15", "http://schemas.microsoft.com/office/word/2012/wordml");
    xml_node prima = scelta.append_child("mc:Choice");
    scriviAttributo(prima, "Requires", "w15");
    scriviAttributo(prima.append_child("w:query"), "w:val", perWord.toUtf8());
    scriviAttributo(scelta.append_child("mc:Fallback").append_child("w:query"), "w:val", perLibreOffice.toUtf8());
}

// LibreOffice drops the texts that stand before and after a value: without a blank, postcode and town would be one
// word.
void staccaCampi(xml_node testo)
{
    for (const CampoWord &campo : cercaCampi(testo)) {
        if (campo.tipo() != u"MERGEFIELD" || campo.nellIstruzione)
            continue;
        // A simple field is a single element, so the blank after it follows its beginning.
        // Otherwise it must follow the separate end.
        const xml_node fine = campo.semplice() ? campo.inizio : campo.fine;
        // The switch \b gives a text to stand before the value, \f one to stand after it. Each is
        // replaced by a plain blank on its own side.
        if (campo.istruzione.contains(u"\\b"))
            riempiBrano(campo.inizio.parent().insert_child_before("w:r", campo.inizio), {}, u" "_s);
        if (campo.istruzione.contains(u"\\f"))
            riempiBrano(fine.parent().insert_child_after("w:r", fine), {}, u" "_s);
    }
}

// LibreOffice stays on its row at a field NEXT, so a row holds a whole sheet: COGNOME, COGNOME_2, COGNOME_3.
void numeraEtichette(xml_node testo)
{
    // The group ends before a blank or a closing quote, so the number lands inside the quotes:
    // MERGEFIELD "COGNOME" becomes MERGEFIELD "COGNOME_2", and switches behind it stay.
    static const QRegularExpression nome(uR"(^(\s*MERGEFIELD\s+"?[^\s"]+))"_s,
                                         QRegularExpression::CaseInsensitiveOption);
    // Fields before the first NEXT keep their plain names, so the second label is the first to get
    // a number.
    int posto = 1;
    for (CampoWord &campo : cercaCampi(testo)) {
        if (campo.tipo() == u"NEXT") {
            ++posto;
            campo.sciogli();
        } else if (campo.tipo() == u"MERGEFIELD" && posto > 1) {
            campo.cambiaIstruzione(campo.istruzione.replace(nome, u"\\1_"_s + QString::number(posto)));
        }
    }
}

} // namespace

// Word on the web numbers its parts (settings2.xml): here they stand where everybody looks for them.
void DocumentoWord::disponiParti()
{
    static const QRegularExpression numerata(uR"(^word/(settings|styles|numbering)\d+\.xml$)"_s);
    for (const QString &parte : m_pacchetto.parti()) {
        const QString nome = numerata.match(parte).captured(1);
        const QString solita = u"word/%1.xml"_s.arg(nome);
        // A part under the usual name wins. If there are two numbered ones of a kind, the first is
        // taken and the second finds the place filled.
        if (nome.isEmpty() || m_pacchetto.contiene(solita))
            continue;
        aggiungiParte(solita, m_pacchetto.leggi(parte),
                      "application/vnd.openxmlformats-officedocument.wordprocessingml." + nome.toUtf8() + "+xml");
        // The relations of a part lie under a name made from its own, so they must be copied
        // along. Their relative targets still hold, as the folder is the same.
        if (m_pacchetto.contiene(relazioniDi(parte)))
            m_pacchetto.scrivi(relazioniDi(solita), m_pacchetto.leggi(relazioniDi(parte)));
        // Without this the main part would go on pointing to the numbered one, and changes to the
        // copy would have no effect.
        for (const xml_node relazione : apri(relazioniDi(m_parte)).document_element().children()) {
            if (parteIndicata(m_parte, relazione) == parte)
                scriviAttributo(relazione, "Target", '/' + solita.toUtf8());
        }
    }
    // LibreOffice up to 6.0 told the type of each list of relations: one that we add would have none, and Word would
    // call the whole file damaged.
    const QString tipi = u"[Content_Types].xml"_s;
    if (!m_pacchetto.leggi(tipi).contains("Extension=\"rels\"")) {
        xml_node solito = apri(tipi).document_element().prepend_child("Default");
        scriviAttributo(solito, "Extension", "rels");
        scriviAttributo(solito, "ContentType", "application/vnd.openxmlformats-package.relationships+xml");
    }
    m_pacchetto = pacchetto();
}

xml_node DocumentoWord::nuovaImpostazione(const char *nome)
{
    xml_node radice = apri(parteImpostazioni).document_element();
    radice.remove_child(nome);
    // With w:zoom and w:trackRevisions present, w:revisionView goes in front of w:trackRevisions.
    // Elements missing from the list count as later, so a listed setting is put before them too.
    const xml_node seguente = radice.find_child([nome](xml_node altra) { return posto(altra.name()) > posto(nome); });
    return seguente ? radice.insert_child_before(nome, seguente) : radice.append_child(nome);
}

void DocumentoWord::proteggi()
{
    // Protecting twice changes nothing: the element is already there.
    if (std::exchange(m_protetto, true))
        return;
    xml_node protezione = nuovaImpostazione("w:documentProtection");
    protezione.append_attribute("w:edit") = "forms";
    // The kind of protection alone is only a note. It takes effect when enforcement is on.
    protezione.append_attribute("w:enforcement") = 1;
}

void DocumentoWord::sproteggi()
{
    // Must fall together with the element, or a later proteggi would return without writing it.
    m_protetto = false;
    apri(parteImpostazioni).document_element().remove_child("w:documentProtection");
}

void DocumentoWord::salvaPerLaStampa(const QString &percorso) const
{
    // A copy takes the setting that hides tracked changes, so this document keeps showing them.
    DocumentoWord finito = *this;
    finito.nuovaImpostazione("w:revisionView").append_attribute("w:markup") = 0;
    finito.salva(percorso);
}

void DocumentoWord::collega(const QString &fileDati, const QString &foglio, Principale tipo)
{
    // Indexed by Principale, so the order must follow that of its values.
    static constexpr const char *tipi[]{"formLetters", "mailingLabels", "catalog"};
    preparaCondizioni(corpo());
    const QString dati = QFileInfo(fileDati).absoluteFilePath();
    const QString relazioni = relazioniDi(parteImpostazioni);
    // Without a list of relations, an empty document is opened under that name. The removal below
    // then meets null nodes and does nothing.
    pugi::xml_document &elenco = m_pacchetto.contiene(relazioni) ? apri(relazioni) : m_aperte[relazioni];
    const QByteArray chiave = "rIdDati";
    // The key is fixed, so the relation of an earlier link must go first, or two would share one
    // id.
    elenco.first_child().remove_child(elenco.first_child().find_child_by_attribute("Id", chiave.constData()));
    const xml_node relazione =
        aggiungiRelazione(elenco, chiave, "mailMergeSource", QUrl::fromLocalFile(dati).toEncoded());
    // The data lies outside the package. Without this mark the target would be sought among its
    // parts.
    scriviAttributo(relazione, "TargetMode", "External");

    xml_node unione = nuovaImpostazione("w:mailMerge");
    const auto scrivi = [&unione](const char *nome, const QString &testo) {
        scriviAttributo(unione.append_child(nome), "w:val", testo.toUtf8());
    };
    // The schema fixes the order of these elements as well: type, link, data type, connection,
    // query, source.
    scrivi("w:mainDocumentType", QLatin1String(tipi[tipo]));
    scrivi("w:linkToQuery", u"1"_s);
    scrivi("w:dataType", u"native"_s);
    // The path stands between quotes, so a quote in it is doubled, or it would end the value
    // early. HDR=YES takes the first row as column names, and IMEX=1 reads columns of mixed
    // content as text.
    scrivi(
        "w:connectString",
        uR"(Provider=Microsoft.ACE.OLEDB.12.0;Data Source="%1";Mode=Read;Extended Properties="HDR=YES;IMEX=1")"_s.arg(
            QString(dati).replace(u'"', u"\"\""_s)));
    // The provider knows a sheet by its name with a dollar sign: "Soci" is asked for as `Soci$`.
    scriviInterrogazioni(unione, u"SELECT * FROM `%1$`"_s.arg(foglio), creaOrigineDati(dati, foglio));
    const xml_node origine = unione.append_child("w:dataSource");
    scriviAttributo(origine, "xmlns:r", spazioRelazioni);
    scriviAttributo(origine, "r:id", chiave);
    staccaCampi(corpo());
    // Only a sheet of labels has several people in one row of data.
    if (tipo == Etichette)
        numeraEtichette(corpo());
}

void DocumentoWord::scollega()
{
    // Read from the package and written back only if there was a link, so that otherwise the part
    // keeps its bytes unchanged.
    pugi::xml_document lette = leggiXml(m_pacchetto.leggi(parteImpostazioni), parteImpostazioni);
    if (lette.document_element().remove_child("w:mailMerge"))
        m_pacchetto.scrivi(parteImpostazioni, scriviXml(lette));
}
