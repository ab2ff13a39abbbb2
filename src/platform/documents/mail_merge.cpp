/*
 * Turns a main document and rows of data into finished letters. The constructor prepares the main
 * document once, so that each letter only has to copy it and fill the copy. Filling goes field by
 * field: a value is looked up or a condition worked out, the punctuation beside it is settled, the
 * value is written and the field's marks are dissolved; emptied lines and needlessly split runs
 * are tidied last. The rows travel as a span passed by reference: whoever uses up a row shortens
 * it, and that is how unisci knows where the next copy begins.
 */
#include "platform/documents/mail_merge.h"

#include "platform/documents/merge_separators.h"
#include "platform/documents/office_xml.h"
#include "platform/documents/word_fields.h"
#include "platform/values/error.h"
#include "platform/values/euro.h"
#include "platform/values/long_work.h"

using pugi::xml_node;

namespace {

// Column names and the names in fields both pass through here, and so meet at one key. Each sign
// is replaced singly: "N. civico" becomes "n__civico". Columns that differ only in case or signs
// share a key, and in m_colonne the last of them wins.
QString chiave(const QString &colonna)
{
    static const QRegularExpression altriSegni(uR"([^\p{L}\p{N}])"_s);
    thread_local QHash<QString, QString> note; // asked for at every field of every row
    QString &sua = note[colonna];
    if (sua.isEmpty())
        sua = QString(colonna).replace(altriSegni, u"_"_s).toLower();
    return sua;
}

// The words of a field's instruction; quotes hold a text together.
QStringList parole(const QString &istruzione)
{
    // The first group is a quoted text, in which a backslash takes the next character along, so
    // that \" does not end it; the second is a word without blanks. An empty "" still counts as a
    // word, which keeps the positions that scelta relies on.
    static const QRegularExpression parola(uR"re("((?:[^"\\]|\\.)*)"|(\S+))re"_s);
    QStringList trovate;
    for (auto i = parola.globalMatch(istruzione); i.hasNext();) {
        const QRegularExpressionMatch trovata = i.next();
        trovate << (trovata.hasCaptured(2) ? trovata.captured(2) : trovata.captured(1).replace(u"\\\""_s, u"\""_s));
    }
    return trovate;
}

// The few merge fields of a template come again for every row.
QStringList paroleDelCampo(const QString &istruzione)
{
    thread_local QHash<QString, QStringList> lette;
    QStringList &sue = lette[istruzione];
    if (sue.isEmpty())
        sue = parole(istruzione);
    return sue;
}

// Format switches: capitals, and texts that only stand beside a value.
QString formatta(QString valore, const QStringList &parole)
{
    // Words 0 and 1 are the field's type and its column. A switch needs a word behind it, so the
    // loop ends one early. With \f " " the value "Dott." becomes "Dott. ", while an empty value
    // stays empty and brings no stray text along.
    for (qsizetype i = 2; i + 1 < parole.size(); ++i) {
        const QString comando = parole[i].toLower();
        const QString &argomento = parole[i + 1];
        if (comando == u"\\b" && !valore.isEmpty())
            valore.prepend(argomento);
        else if (comando == u"\\f" && !valore.isEmpty())
            valore.append(argomento);
        else if (comando == u"\\*" && argomento.compare(u"Upper", Qt::CaseInsensitive) == 0)
            valore = valore.toUpper();
        else if (comando == u"\\*" && argomento.compare(u"Lower", Qt::CaseInsensitive) == 0)
            valore = valore.toLower();
        else if (comando == u"\\*" && argomento.compare(u"FirstCap", Qt::CaseInsensitive) == 0 && !valore.isEmpty())
            valore[0] = valore[0].toUpper();
    }
    return valore;
}

// Compares as numbers if both sides are numbers, else as amounts if both are amounts, else as text
// with regard to case. So "10" is greater than "9", but "10" against "9 bis" goes by characters
// and is smaller.
bool vero(const QString &a, const QString &segno, const QString &b)
{
    bool numeroA = false;
    bool numeroB = false;
    const double primo = a.toDouble(&numeroA);
    const double secondo = b.toDouble(&numeroB);
    const auto importoA = Euro::daTesto(a); // as the data hold it, "€     0,00"
    const auto importoB = Euro::daTesto(b);
    const auto ordine = numeroA && numeroB     ? (primo <=> secondo)
                        : importoA && importoB ? (*importoA <=> *importoB)
                                               : (a.compare(b) <=> 0);
    if (segno == u"=") { // "Dott*" takes every text that begins so
        const QRegularExpression modello(QRegularExpression::wildcardToRegularExpression(b));
        return ordine == 0 || (b.contains(u'*') && modello.match(a).hasMatch());
    }
    if (segno == u"<>")
        return ordine != 0;
    if (segno == u"<")
        return ordine < 0;
    if (segno == u">")
        return ordine > 0;
    // Any sign not handled above, other than <=, is worked out as >=.
    return segno == u"<=" ? ordine <= 0 : ordine >= 0;
}

// What an IF field shows, its inner fields being filled already. Their values are single words, whatever is in them.
QString scelta(const CampoWord &campo)
{
    // Puts the instruction together again from the runs between the field's begin and its
    // separator. Instruction text is taken as it is; any other run is the result of an inner field
    // and gets quotes, so that "Via Roma" stays one word for parole.
    QString istruzione;
    for (xml_node brano = campo.inizio.next_sibling(); brano && brano != campo.separatore && brano != campo.fine;
         brano = brano.next_sibling()) {
        if (const xml_node codice = brano.child("w:instrText")) {
            istruzione += QString::fromUtf8(codice.text().get());
        } else if (haNome(brano, "w:r")) {
            // An odd number of unescaped quotes means that the run stands inside a quoted text
            // already; quotes of its own would end that text too early.
            const bool citato = (istruzione.count(u'"') - istruzione.count(u"\\\""_s)) % 2 != 0;
            istruzione += citato ? testoDi(brano) : u" \""_s + testoDi(brano) + u'"';
        }
    }
    const QStringList parti = parole(istruzione);
    // IF, left side, sign, right side and first text make five words; the second text may be
    // missing and is then empty.
    if (parti.size() < 5)
        return {};
    const QString altrimenti = parti.value(5).startsWith(u"\\*") ? QString() : parti.value(5); // a switch is no text
    return vero(parti[1], parti[2], parti[3]) ? parti[4] : altrimenti;
}

// They would stay as they were saved: a letter to «BloccoIndirizzo», or to somebody who was to be left out.
void rifiutaRegoleDiWord(xml_node testo)
{
    static const QHash<QString, QString> regole{{u"ADDRESSBLOCK"_s, u"Blocco di indirizzi"_s},
                                                {u"GREETINGLINE"_s, u"Formula di apertura"_s},
                                                {u"SKIPIF"_s, u"SKIPIF"_s}};
    for (const CampoWord &campo : cercaCampi(testo)) {
        if (const QString nome = regole.value(campo.tipo()); !nome.isEmpty())
            throw Errore(
                u"Il modello ha un campo \"%1\", che solo Word sa riempire. Al suo posto vanno i singoli campi "
                "unione; chi non deve ricevere la lettera va tolto dalla selezione."_s.arg(nome));
    }
}

// Finds the run by way of the field's marks, so it has to be called before sciogli.
void togliRisultato(const CampoWord &campo)
{
    const xml_node brano = campo.semplice() ? campo.inizio.child("w:r") : campo.separatore.next_sibling();
    brano.parent().remove_child(brano);
}

// A line of the address that nobody filled. A cell keeps its last paragraph.
void togliSeVuoto(xml_node paragrafo)
{
    // Pictures and section settings are content without text. A field mark belongs to a field that
    // is still there, and removing the paragraph would tear it apart.
    const bool contenuto = paragrafo.find_node([](xml_node nodo) {
        return haNome(nodo, "w:drawing") || haNome(nodo, "w:pict") || haNome(nodo, "w:sectPr")
               || haNome(nodo, "w:fldChar");
    });
    const xml_node seguente = paragrafo.next_sibling();
    if (!contenuto && haNome(seguente, "w:p") && testoDi(paragrafo).trimmed().isEmpty())
        paragrafo.parent().remove_child(paragrafo);
}

// Compares names, attributes in their order, and children in depth, but not the text inside nodes;
// run properties hold none. Two missing nodes are equal, so runs without properties can be joined
// as well.
bool uguali(xml_node a, xml_node b)
{
    const auto stessoAttributo = [](pugi::xml_attribute x, pugi::xml_attribute y) {
        return qstrcmp(x.name(), y.name()) == 0 && qstrcmp(x.value(), y.value()) == 0;
    };
    return haNome(a, b.name())
           && std::equal(a.attributes_begin(), a.attributes_end(), b.attributes_begin(), b.attributes_end(),
                         stessoAttributo)
           && std::equal(a.begin(), a.end(), b.begin(), b.end(), uguali);
}

// The text of a run that holds nothing else, and keeps its blanks.
xml_node soloTesto(xml_node brano)
{
    // The text must be the only child beside the properties; without properties both sides of the
    // comparison are null nodes. Text that does not preserve its blanks is left out, since joining
    // would change how they count.
    const xml_node testo = brano.last_child();
    const bool solo = haNome(testo, "w:t") && testo.previous_sibling() == brano.child("w:rPr");
    return solo && valore(testo, "xml:space") == "preserve" ? testo : xml_node();
}

// Each value came in a run of its own: joined where they look alike, a large mailing weighs a third less.
void riunisciBrani(xml_node nodo)
{
    // After a join the same run is tried against its new neighbour: "a", "b", "c" become "ab",
    // then "abc". Whatever is not a plain text run is searched inside instead.
    for (xml_node brano = nodo.first_child(); brano;) {
        const xml_node seguente = brano.next_sibling();
        const xml_node primo = soloTesto(brano);
        const xml_node secondo = soloTesto(seguente);
        if (primo && secondo && uguali(primo.previous_sibling(), secondo.previous_sibling())) {
            // The joined text is built in a string of its own, because the assignment replaces the
            // very text that get() points to.
            primo.text() = (std::string(primo.text().get()) + secondo.text().get()).c_str();
            nodo.remove_child(seguente);
            continue;
        }
        if (!primo)
            riunisciBrani(brano);
        brano = seguente;
    }
}

} // namespace

StampaUnione::StampaUnione(const DocumentoWord &principale, const QStringList &colonne) : m_principale(principale)
{
    for (qsizetype i = 0; i < colonne.size(); ++i)
        m_colonne.insert(chiave(colonne[i]), i);

    m_principale.scollega(); // the letters are no main documents: opening one must not ask for the data again
    rifiutaRegoleDiWord(m_principale.corpo());
    preparaCondizioni(m_principale.corpo());
    // Headings and footers lie in the package as bytes, not as a tree like the body. They are
    // read, prepared and written back once here, so that every copy already has them in this
    // state.
    for (const QString &testata : m_principale.testateCon(" IF ")) {
        const pugi::xml_document testo = leggiXml(m_principale.m_pacchetto.leggi(testata), testata);
        separaMarche(testo);
        preparaCondizioni(testo);
        m_principale.m_pacchetto.scrivi(testata, scriviXml(testo));
    }
    m_testate = m_principale.testateCon("MERGEFIELD");
    // The order matters: a run that held nothing but empty properties becomes empty by the first
    // search and is found by the second.
    for (const char *vuoti :
         {".//w:rPr[not(*)]", ".//w:r[not(*)]"}) { // they say nothing, and would be copied each time
        for (const pugi::xpath_node &vuoto : m_principale.corpo().select_nodes(vuoti))
            vuoto.parent().remove_child(vuoto.node());
    }
}

// Each outer IF is copied into a document of one paragraph and worked out for every row; the field
// itself then becomes a plain merge field on the new column. An IF inside another one is skipped,
// since it is copied along with the outer one.
void StampaUnione::condizioniInColonne(DocumentoWord &principale, QStringList &colonne, std::vector<QStringList> &righe)
{
    // The conditions are worked out with the columns as they were at first. Values are only
    // appended to the rows, so the old positions stay valid while colonne grows.
    const QStringList sue = colonne;
    preparaCondizioni(principale.corpo());
    for (const CampoWord &campo : cercaCampi(principale.corpo())) {
        if (campo.tipo() != u"IF" || campo.nellIstruzione)
            continue;
        DocumentoWord solo(Word::Documento{.testo = {Word::Paragrafo{}}});
        xml_node paragrafo = solo.corpo().child("w:p");
        for (xml_node nodo = campo.inizio; nodo; nodo = nodo == campo.fine ? xml_node() : nodo.next_sibling())
            paragrafo.append_copy(nodo);
        const StampaUnione condizione(solo, sue);
        for (QStringList &riga : righe)
            riga << condizione.lettera(riga).testo().chopped(1);
        // With three columns at first the names are CONDIZIONE_1 (3 - 3 + 1), then CONDIZIONE_2 (4
        // - 3 + 1). The values went to the end of the rows, so the name must go to the end too.
        colonne << u"CONDIZIONE_%1"_s.arg(colonne.size() - sue.size() + 1);
        campo.cambiaIstruzione(u" MERGEFIELD %1 "_s.arg(colonne.last()));
    }
}

DocumentoWord StampaUnione::lettera(const QStringList &riga) const
{
    std::span<const QStringList> righe(&riga, 1);
    return compila(righe);
}

// Each call of compila drops at least one row, so the loop ends. With five rows and one NEXT in
// the main document the copies take two, two and one; the places left over in the last copy stay
// empty.
DocumentoWord StampaUnione::unisci(std::span<const QStringList> righe, DocumentoWord::Inizio inizio) const
{
    if (righe.empty())
        throw Errore(u"Non ci sono dati da unire."_s);
    const int tutte = int(righe.size());
    LavoroLungo lavoro(u"Stampa unione"_s, tutte);
    DocumentoWord insieme = compila(righe);
    while (!righe.empty()) {
        lavoro.vaiA(tutte - int(righe.size()));
        insieme.accoda(compila(righe), inizio);
    }
    return insieme;
}

// Each heading begins at the same row as the body and moves through a span of its own, so a NEXT
// there takes no row from the body. The body comes last, as it moves the caller's span.
DocumentoWord StampaUnione::compila(std::span<const QStringList> &righe) const
{
    DocumentoWord copia = m_principale;
    for (const QString &testata : m_testate) {
        std::span<const QStringList> stesse = righe;
        const pugi::xml_document testo = leggiXml(copia.m_pacchetto.leggi(testata), testata);
        separaMarche(testo);
        compila(testo, stesse);
        copia.m_pacchetto.scrivi(testata, scriviXml(testo));
    }
    compila(copia.corpo(), righe);
    // A NEXT only steps to the row it goes on with, so the last row used is still in front here.
    // The minimum keeps subspan within bounds when no row is left.
    righe = righe.subspan(std::min<size_t>(1, righe.size()));
    return copia;
}

void StampaUnione::compila(xml_node testo, std::span<const QStringList> &righe) const
{
    std::vector<CampoWord> campi = cercaCampi(testo);
    std::vector<xml_node> righeVuote;
    Punteggiatura punteggiatura;
    for (CampoWord &campo : campi) {
        const QStringList istruzione = paroleDelCampo(campo.istruzione);
        const QString tipo = istruzione.value(0).toUpper();
        QString valore;
        if (tipo == u"MERGEFIELD") {
            valore = formatta(dato(istruzione.value(1), righe), istruzione);
            // Inside an instruction a quote in the value would end the text around it. Escaped, it
            // is left out of the quote count in scelta and restored by parole.
            if (campo.nellIstruzione)
                valore.replace(u'"', u"\\\""_s);
        } else if (tipo == u"IF") {
            valore = scelta(campo);
        } else if (tipo == u"NEXT") {
            // What follows belongs to another row, so punctuation must not be weighed across this
            // point.
            righe = righe.subspan(std::min<size_t>(1, righe.size()));
            punteggiatura.concludi();
        } else {
            continue;
        }
        // Taken now, because the field's first node may no longer be in the tree once the field is
        // dissolved.
        const xml_node paragrafo = campo.inizio.parent();
        if (!campo.nellIstruzione && tipo != u"NEXT")
            punteggiatura.incontra(campo, valore.trimmed().isEmpty());
        campo.scrivi(valore);
        if (valore.isEmpty() && !campo.nellIstruzione) // an empty run is only weight, thousands of times
            togliRisultato(campo);
        campo.sciogli();
        // Only noted here: a later field may still fill the same paragraph, and removing it now
        // would destroy nodes that the loop has yet to visit.
        if (valore.isEmpty() && haNome(paragrafo, "w:p") && (righeVuote.empty() || righeVuote.back() != paragrafo))
            righeVuote.push_back(paragrafo);
    }
    punteggiatura.concludi();
    for (const xml_node paragrafo : righeVuote)
        togliSeVuoto(paragrafo);
    // Comes last, since joining removes runs to which punteggiatura and the fields still held
    // handles.
    riunisciBrani(testo);
}

// An unknown column is an error even when the rows are used up. Without a row, or in a row that is
// too short, the value is empty.
QString StampaUnione::dato(const QString &colonna, std::span<const QStringList> righe) const
{
    const auto posizione = m_colonne.constFind(chiave(colonna));
    if (posizione == m_colonne.cend())
        throw Errore(u"Il modello chiede il dato \"%1\", che non è tra quelli della stampa."_s.arg(colonna));
    return righe.empty() ? QString() : righe.front().value(*posizione);
}
