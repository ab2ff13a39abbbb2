#include "platform/documents/word_document.h"

#include "platform/documents/office_xml.h"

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

size_t posto(const std::string &nome)
{
    return ordine.find(' ' + nome + ' ');
}

} // namespace

xml_node DocumentoWord::nuovaImpostazione(const char *nome)
{
    xml_node radice = apri(parteImpostazioni).document_element();
    radice.remove_child(nome);
    const xml_node seguente = radice.find_child([nome](xml_node altra) { return posto(altra.name()) > posto(nome); });
    return seguente ? radice.insert_child_before(nome, seguente) : radice.append_child(nome);
}

void DocumentoWord::proteggi()
{
    if (std::exchange(m_protetto, true))
        return;
    xml_node protezione = nuovaImpostazione("w:documentProtection");
    protezione.append_attribute("w:edit") = "forms";
    protezione.append_attribute("w:enforcement") = 1;
}

void DocumentoWord::collega(const QString &fileDati, const QString &foglio, Unione tipo)
{
    static constexpr const char *tipi[]{"formLetters", "mailingLabels", "catalog"};
    const QString dati = QFileInfo(fileDati).absoluteFilePath();
    const QString relazioni = relazioniDi(parteImpostazioni);
    pugi::xml_document &elenco = m_pacchetto.contiene(relazioni) ? apri(relazioni) : m_aperte[relazioni];
    const QByteArray chiave = "rIdDati";
    elenco.first_child().remove_child(elenco.first_child().find_child_by_attribute("Id", chiave.constData()));
    const xml_node relazione =
        aggiungiRelazione(elenco, chiave, "mailMergeSource", QUrl::fromLocalFile(dati).toEncoded());
    scriviAttributo(relazione, "TargetMode", "External");

    xml_node unione = nuovaImpostazione("w:mailMerge");
    const auto scrivi = [&unione](const char *nome, const QString &testo) {
        scriviAttributo(unione.append_child(nome), "w:val", testo.toUtf8());
    };
    scrivi("w:mainDocumentType", QLatin1String(tipi[tipo]));
    scrivi("w:linkToQuery", u"1"_s);
    scrivi("w:dataType", foglio.isEmpty() ? u"textFile"_s : u"native"_s);
    if (!foglio.isEmpty()) {
        scrivi("w:connectString",
               uR"(Provider=Microsoft.ACE.OLEDB.12.0;Data Source="%1";Mode=Read;Extended Properties="HDR=YES;IMEX=1")"_s
                   .arg(QString(dati).replace(u'"', u"\"\""_s)));
    }
    scrivi("w:query", u"SELECT * FROM `%1`"_s.arg(foglio.isEmpty() ? dati : foglio + u'$'));
    const xml_node origine = unione.append_child("w:dataSource");
    scriviAttributo(origine, "xmlns:r", spazioRelazioni);
    scriviAttributo(origine, "r:id", chiave);
}

void DocumentoWord::scollega()
{
    pugi::xml_document lette = leggiXml(m_pacchetto.leggi(parteImpostazioni), parteImpostazioni);
    if (lette.document_element().remove_child("w:mailMerge"))
        m_pacchetto.scrivi(parteImpostazioni, scriviXml(lette));
}
