/*
 * Opens a Word package, fills its form fields and variables and saves it under a given name. leggi
 * parses the main part into m_documento; the form fields are searched on first use and kept in
 * m_modulo, where methods take them by number, until a change to the text drops them. Other parts
 * are parsed by apri, kept in m_aperte and written back by pacchetto. A long body can be set aside
 * in pieces with riponi: corpo brings all of them back, while salva hands them on still packed.
 */
#include "platform/documents/word_document.h"

#include "platform/documents/office_xml.h"
#include "platform/documents/word_fields.h"
#include "platform/documents/word_writer.h"
#include "platform/values/unreadable_file.h"

using pugi::xml_node;

namespace {

constexpr QByteArrayView senzaNome = "__Fieldmark__"; // what LibreOffice calls fields without a name

// Form fields are text fields, check boxes and lists; each carries its name.
bool eModulo(const CampoWord &campo)
{
    return campo.semplice() ? campo.tipo() == u"FORMTEXT" : !campo.dati().empty();
}

// A list that the program fills bears its name as an entry, {nome}: LibreOffice forgets the other one.
xml_node segnaposto(xml_node lista)
{
    return lista.find_child([](xml_node voce) { return valore(voce).startsWith('{'); });
}

// Where the author of an old .doc worked last. LibreOffice takes it for the name of the field that it lies in.
constexpr QByteArrayView ultimoPosto = "_GoBack";

// What LibreOffice leaves of the name that Word gave a list or a check box: a bookmark in the field, and behind it once
// the file was saved again.
QByteArray nomeInSegnalibro(const CampoWord &campo)
{
    // From each of the three places it walks over the bookmark nodes that follow without a gap;
    // end marks have no name and are passed over. The first walk skips the node right behind the
    // beginning.
    for (xml_node nodo : {campo.inizio.next_sibling(), campo.separatore, campo.fine}) {
        while ((nodo = nodo.next_sibling()) && QByteArrayView(nodo.name()).startsWith("w:bookmark")) {
            if (const QByteArray nome = valore(nodo, "w:name"); !nome.isEmpty() && !nome.startsWith(senzaNome))
                return nome;
        }
    }
    return {};
}

QString nomeDi(const CampoWord &campo)
{
    // LibreOffice renames a field whose name another field or a bookmark has already.
    static const QRegularExpression copia(u"[ _]Copy[ _]\\d+$"_s);
    if (campo.semplice())
        return campo.segnalibro;
    // This entry goes before w:name, and its braces are cut off: {Comune} gives Comune.
    if (const QByteArray voce = valore(segnaposto(campo.dati().child("w:ddList"))); !voce.isEmpty())
        return QString::fromUtf8(voce.sliced(1).chopped(1));
    QByteArray nome = valore(campo.dati().child("w:name"));
    if (nome.isEmpty() || nome.startsWith(senzaNome) || nome == ultimoPosto)
        nome = nomeInSegnalibro(campo);
    // Cognome and Cognome_Copy_1 both give Cognome, so two fields may bear one name; campo() then
    // finds the first.
    return QString::fromUtf8(nome).remove(copia);
}

// The list shows its entry, the check box takes yes and no.
void scegliVoce(xml_node lista, const QString &valore)
{
    // w:result counts the entries from 0: among Roma, Milano, Napoli the value "milano" writes 1.
    // It has to stand before the entries, therefore prepend_child.
    int posizione = 0;
    for (const xml_node voce : lista.children("w:listEntry")) {
        if (QString::fromUtf8(voce.attribute("w:val").value()).compare(valore, Qt::CaseInsensitive) == 0) {
            lista.remove_child("w:result");
            lista.prepend_child("w:result").append_attribute("w:val") = posizione;
            return;
        }
        ++posizione;
    }
    throw Errore(u"\"%1\" non è tra le voci dell'elenco."_s.arg(valore));
}

void spunta(xml_node casella, const QString &valore)
{
    // Anything else unticks the box, an empty text too; case and spaces around the value don't
    // matter.
    static const QStringList si{u"1"_s, u"-1"_s, u"X"_s, u"SI"_s, u"SÌ"_s, u"TRUE"_s, u"VERO"_s};
    casella.remove_child("w:checked");
    casella.append_child("w:checked").append_attribute("w:val") = si.contains(valore.trimmed().toUpper()) ? 1 : 0;
}

} // namespace

// campi and nomi run side by side: the same number means the same field, and it is also the key of
// senzaParentesi. The fields hold nodes of m_documento, so the whole is thrown away when text is
// replaced there, along with what senzaParentesi kept.
struct DocumentoWord::Modulo
{
    std::vector<CampoWord> campi;
    QStringList nomi;
    std::map<int, QString> senzaParentesi; // what stood in front of a field that is empty now
};

DocumentoWord::DocumentoWord(const QString &percorso) : m_pacchetto(percorso)
{
    try {
        leggi();
    } catch (const std::exception &errore) {
        throw FileIllegibile(percorso, errore);
    }
}

DocumentoWord::DocumentoWord(const Word::Documento &contenuto) : m_pacchetto(Word::pacchetto(contenuto))
{
    leggi();
}

void DocumentoWord::leggi()
{
    m_parte = partePrincipale(m_pacchetto);
    m_documento = leggiXml(m_pacchetto.leggi(m_parte), m_parte);
    if (!corpo())
        throw Errore(u"non è un documento di Word."_s);
    disponiParti();
    const xml_node protezione = apri(parteImpostazioni).document_element().child("w:documentProtection");
    m_protetto = valore(protezione, "w:edit") == "forms" && protezione.attribute("w:enforcement").as_bool();
    // The settings were opened only to be looked at; left in m_aperte, pacchetto() would write
    // them out again.
    m_aperte.clear();
    separaMarche(corpo());
}

// Changed parts come along through pacchetto(), so m_aperte starts empty. m_modulo isn't copied,
// because its nodes lie in the other tree; the copy searches its own when asked.
DocumentoWord::DocumentoWord(const DocumentoWord &altro)
    : m_pacchetto(altro.pacchetto()),
      m_parte(altro.m_parte),
      m_riposti(altro.m_riposti),
      m_protetto(altro.m_protetto),
      m_portate(altro.m_portate),
      m_intestazioni(altro.m_intestazioni),
      m_disegni(altro.m_disegni)
{
    m_documento.reset(altro.m_documento);
}

DocumentoWord::DocumentoWord(DocumentoWord &&altro) noexcept = default;
DocumentoWord::~DocumentoWord() = default;

DocumentoWord::Modulo &DocumentoWord::modulo() const
{
    if (!m_modulo) {
        Modulo trovato{cercaCampi(corpo()), {}};
        std::erase_if(trovato.campi, [](const CampoWord &campo) { return !eModulo(campo); });
        for (const CampoWord &campo : trovato.campi)
            trovato.nomi << nomeDi(campo);
        m_modulo = std::make_shared<Modulo>(std::move(trovato));
    }
    return *m_modulo;
}

const QStringList &DocumentoWord::campi() const
{
    return modulo().nomi;
}

std::pair<xml_node, xml_node> DocumentoWord::estremi(int campo) const
{
    const CampoWord &suo = modulo().campi.at(size_t(campo));
    return {suo.inizio, suo.semplice() ? suo.inizio : suo.fine};
}

int DocumentoWord::campo(QStringView nome) const
{
    const auto uguale = [nome](const QString &altro) { return nome.compare(altro, Qt::CaseInsensitive) == 0; };
    const auto trovato = std::ranges::find_if(campi(), uguale);
    return trovato == campi().end() ? -1 : int(trovato - campi().begin());
}

QString DocumentoWord::risultato(int campo) const
{
    const CampoWord &scelto = modulo().campi.at(size_t(campo));
    const xml_node lista = scelto.dati().child("w:ddList");
    if (!lista)
        return scelto.risultato();
    xml_node voce = lista.child("w:listEntry");
    // A missing w:result counts as 0 and shows the first entry; a number past the end leaves voce
    // empty and gives an empty text.
    for (int salta = valore(lista.child("w:result")).toInt(); voce && salta > 0; --salta)
        voce = voce.next_sibling("w:listEntry");
    return QString::fromUtf8(valore(voce));
}

void DocumentoWord::imposta(int campo, const QString &valore)
{
    CampoWord &scelto = modulo().campi.at(size_t(campo));
    const xml_node dati = scelto.dati();
    if (const xml_node lista = dati.child("w:ddList"))
        return scegliVoce(lista, valore);
    if (const xml_node casella = dati.child("w:checkBox"))
        return spunta(casella, valore);
    scelto.scrivi(valore);
    // For an empty value togliParentesi returns what it took, which is kept here until a value
    // that isn't blank hands it back. A second empty value finds aperta filled and leaves it
    // alone.
    QString &aperta = modulo().senzaParentesi[campo];
    if (valore.trimmed().isEmpty() && aperta.isEmpty())
        aperta = scelto.togliParentesi();
    else if (!valore.trimmed().isEmpty() && !aperta.isEmpty())
        scelto.rimettiParentesi(std::exchange(aperta, {}));
}

void DocumentoWord::aggiungiVoce(int campo, const QString &voce)
{
    xml_node lista = modulo().campi.at(size_t(campo)).dati().child("w:ddList");
    if (!lista)
        throw Errore(u"Il campo %1 non è un elenco."_s.arg(campi()[campo]));
    // The placeholder goes with the first real entry; later calls find none and remove nothing.
    // Its name lives on in nomi as long as m_modulo does.
    lista.remove_child(segnaposto(lista));
    static const QRegularExpression controllo(u"[\\x00-\\x1f]+"_s); // an entry is one line
    scriviAttributo(lista.append_child("w:listEntry"), "w:val", QString(voce).replace(controllo, u" "_s).toUtf8());
}

void DocumentoWord::rinnovaDate(QDate oggi)
{
    for (CampoWord &campo : modulo().campi) {
        const xml_node testo = campo.dati().child("w:textInput");
        if (valore(testo.child("w:type")) != "currentTime") // so Word calls the day, and the time "currentDate"
            continue;
        const QByteArray forma = valore(testo.child("w:format")); // LibreOffice drops it when it converts a .doc
        campo.scrivi(
            QLocale(QLocale::Italian).toString(oggi, forma.isEmpty() ? u"dd/MM/yyyy"_s : QString::fromUtf8(forma)));
    }
}

void DocumentoWord::impostaVariabili(const QHash<QString, QString> &valori)
{
    const auto sostituisci = [&valori](xml_node testo) {
        for (CampoWord &campo : cercaCampi(testo)) {
            // The second word is the name: "DOCVARIABLE Nome \* MERGEFORMAT" gives Nome. Here case
            // matters, unlike with form fields.
            const QString nome = campo.istruzione.section(u' ', 1, 1, QString::SectionSkipEmpty);
            if (campo.tipo() == u"DOCVARIABLE" && valori.contains(nome)) {
                campo.scrivi(valori[nome]);
                campo.sciogli();
            }
        }
    };
    for (const QString &parte : testateCon("DOCVARIABLE")) {
        const pugi::xml_document testo = leggiXml(m_pacchetto.leggi(parte), parte);
        separaMarche(testo);
        sostituisci(testo);
        m_pacchetto.scrivi(parte, scriviXml(testo));
    }
    sostituisci(corpo());
    m_modulo.reset();
}

QStringList DocumentoWord::testateCon(const QByteArray &campo) const
{
    const QString relazioni = relazioniDi(m_parte);
    if (!m_pacchetto.contiene(relazioni))
        return {};
    QStringList parti;
    const pugi::xml_document elenco = leggiXml(m_pacchetto.leggi(relazioni), relazioni);
    for (const xml_node relazione : elenco.document_element().children()) {
        const QByteArray tipo = valore(relazione, "Type");
        const QString parte = parteIndicata(m_parte, relazione);
        // Searches the raw XML, so a part where the word is mere text passes too; impostaVariabili
        // then looks at the fields themselves.
        if ((tipo.endsWith("/header") || tipo.endsWith("/footer")) && m_pacchetto.leggi(parte).contains(campo))
            parti << parte;
    }
    return parti;
}

void DocumentoWord::inserisciPrima(int campo, const QString &testo)
{
    // The nodes and numbers of the fields stay as they are, so m_modulo is kept.
    const CampoWord &scelto = modulo().campi.at(size_t(campo));
    xml_node genitore = scelto.inizio.parent();
    riempiBrano(genitore.insert_child_before("w:r", scelto.inizio), scelto.inizio.child("w:rPr"), testo);
}

pugi::xml_document &DocumentoWord::apri(const QString &parte)
{
    if (const auto aperta = m_aperte.find(parte); aperta != m_aperte.end())
        return aperta->second;
    return m_aperte.emplace(parte, leggiXml(m_pacchetto.leggi(parte), parte)).first->second;
}

Pacchetto DocumentoWord::pacchetto() const
{
    // The main part is not brought up to date here: salva adds it, and the copy constructor takes
    // over the tree.
    Pacchetto attuale = m_pacchetto;
    for (const auto &[parte, documento] : m_aperte)
        attuale.scrivi(parte, scriviXml(documento));
    return attuale;
}

xml_node DocumentoWord::corpo() const
{
    xml_node corpo = fondo();
    if (m_riposti.empty())
        return corpo;
    // The pieces are appended at the end, so what was left in the body must move behind them: X S
    // with the pieces A and B becomes X S A B, then A B X S.
    const std::vector<xml_node> ultimi(corpo.begin(), corpo.end());
    for (const QByteArray &pezzo : std::exchange(m_riposti, {})) {
        const QByteArray testo = qUncompress(pezzo);
        corpo.append_buffer(testo.constData(), size_t(testo.size()), opzioniXml);
    }
    for (const xml_node ultimo : ultimi)
        corpo.append_move(ultimo);
    return corpo;
}

void DocumentoWord::riponi()
{
    xml_node corpo = fondo();
    // A body that doesn't end with its section properties is left as it is. With nothing in front
    // of them resta is empty and the loop below doesn't run.
    if (!haNome(corpo.last_child(), "w:sectPr"))
        return;
    const xml_node resta = corpo.last_child().previous_sibling(); // it may have to carry the end of its section
    QByteArray testo;
    for (xml_node primo = corpo.first_child(); resta && primo != resta; primo = corpo.first_child()) {
        testo += testoXml(primo);
        corpo.remove_child(primo);
    }
    if (!testo.isEmpty())
        m_riposti.push_back(qCompress(testo, 1));
}

void DocumentoWord::salva(const QString &percorso) const
{
    Pacchetto finito = pacchetto();
    Pacchetto::Lunga lungo;
    // Taken from m_documento and not through corpo(), which would unpack all the pieces into the
    // tree again.
    if (const QByteArray testo = scriviXml(m_documento); m_riposti.empty()) {
        finito.scrivi(m_parte, testo);
    } else {
        // Cuts right behind the opening tag of the body: the head becomes the first piece, the
        // pieces set aside follow, and what is still in the tree comes last with the closing tags.
        const qsizetype inizio = testo.indexOf('>', testo.indexOf("<w:body")) + 1;
        lungo = {m_parte, m_riposti};
        lungo.pezzi.insert(lungo.pezzi.begin(), qCompress(testo.first(inizio), 1));
        lungo.pezzi.push_back(qCompress(testo.sliced(inizio), 1));
    }
    // Word opens a file only when its name and its type agree; the template may have been of either.
    const QString tipi = u"[Content_Types].xml"_s;
    const QByteArray documento = "wordprocessingml.document.main";
    const QByteArray modello = "wordprocessingml.template.main";
    // A name that doesn't end in .dotx gets the type of a document, and the part is rewritten only
    // when it holds the other type.
    if (percorso.endsWith(u".dotx"_s, Qt::CaseInsensitive))
        finito.scrivi(tipi, finito.leggi(tipi).replace(documento, modello));
    else if (finito.leggi(tipi).contains(modello))
        finito.scrivi(tipi, finito.leggi(tipi).replace(modello, documento));
    finito.salva(percorso, lungo);
}
