/*
 * Checks mail merge on .docx templates that the tests build themselves: a StampaUnione takes a
 * template and the column names, then gives one letter through lettera or the joined letters of
 * many rows through unisci. Values meet columns by position, so a row must keep the order of the
 * names given to the constructor. Most templates are raw WordprocessingML put together from small
 * helpers, saved in a shared temporary folder and opened again. The results are mostly compared as
 * plain text, in which a newline closes each paragraph; where text cannot show the difference, the
 * saved package is opened and its XML counted or searched.
 */
#include "platform/documents/mail_merge.h"
#include "platform/documents/sample_documents.h"
#include "platform/values/error.h"
#include "support/test_main.h"

using namespace Campione;

class TestStampaUnione : public QObject
{
    Q_OBJECT

private slots:
    // Qt Test runs the private slots in the order of declaration; a slot whose name ends in _data
    // runs first and fills the table, and its partner is then called once per row.
    void campiECondizioni_data();
    void campiECondizioni();
    void condizioniIlleggibili_data();
    void condizioniIlleggibili();
    void regoleDiWord_data();
    void regoleDiWord();
    void condizioniComeColonne();
    void indirizzoSenzaRigheVuote();
    void punteggiaturaAccantoAlVuoto_data();
    void punteggiaturaAccantoAlVuoto();
    void soloIBraniUgualiSiUniscono();
    void lettereCatalogoEtichette();
    void ogniCellaUnaPersona();
    void ogniCasellaUnaPersona();
    void migliaiaDiLettere();
    void ogniLetteraHaLaSuaTestata();

private:
    // Shared by all the tests, which write a.docx, b.docx and e.docx over and over: a test must
    // save its own file before it reads one of these names.
    QTemporaryDir m_cartella;
};

namespace {

// { IF { MERGEFIELD Sesso } = "M" "Egregio" "Gentile" }
QByteArray condizione(const QByteArray &prima, const QByteArray &campo, const QByteArray &dopo)
{
    // The arguments enter the XML unescaped: callers write the entities themselves, and may even
    // close and reopen runs or paragraphs inside an argument. With an empty campo no inner field
    // is written. The stored result is always "Egregio", so a test that expects another word
    // proves that the condition was worked out and not copied from the saved text.
    const QByteArray codice = "<w:r><w:instrText xml:space=\"preserve\">";
    return "<w:r><w:fldChar w:fldCharType=\"begin\"/></w:r>" + codice + " IF " + prima + "</w:instrText></w:r>"
           + (campo.isEmpty() ? campo : campoUnione(campo)) + codice + dopo
           + "</w:instrText></w:r><w:r><w:fldChar w:fldCharType=\"separate\"/></w:r>" + testo("Egregio")
           + "<w:r><w:fldChar w:fldCharType=\"end\"/></w:r>";
}

} // namespace

void TestStampaUnione::campiECondizioni_data()
{
    QTest::addColumn<QByteArray>("corpo");
    QTest::addColumn<QString>("testo");
    QTest::newRow("complesso") << campoUnione("MERGEFIELD Cognome \\* MERGEFORMAT") << u"D'Arco \"Bis\""_s;
    // A simple field keeps its instruction in an attribute, hence the escaped quotes. The stored
    // "x" must give way to the value.
    QTest::newRow("semplice") << QByteArray("<w:fldSimple w:instr=\" MERGEFIELD &quot;Ravi/Elenco&quot; \">"
                                            + testo("x") + "</w:fldSimple>")
                              << u"Ravi"_s;
    // The column is called Ravi/Elenco: the name must be found although the case differs and an
    // underscore stands for the slash. The Upper switch then turns "Ravi" into "RAVI".
    QTest::newRow("altro nome") << campoUnione("MERGEFIELD ravi_elenco \\* Upper") << u"RAVI"_s;
    // The text after \b is written only before a value that is not empty. Presso is empty in the
    // row below, so "c/o " disappears and just the dash that follows the field is left.
    QTest::newRow("testo prima") << campoUnione("MERGEFIELD Cognome \\b \"Sig. \"") << u"Sig. D'Arco \"Bis\""_s;
    QTest::newRow("vuoto senza testo prima") << campoUnione("MERGEFIELD Presso \\b \"c/o \"") + testo("-") << u"-"_s;

    QTest::newRow("condizione") << condizione("", "MERGEFIELD Sesso", " = \"M\" \"Egregio\" \"Gentile\"")
                                << u"Gentile"_s;
    // The quotes around the inner field belong to the IF instruction, not to the value: the left
    // side is still F, equal to "F", and the first text is chosen.
    QTest::newRow("condizione citata") << condizione("\"", "MERGEFIELD Sesso", "\" = \"F\" \"Gentile\" \"Egregio\"")
                                       << u"Gentile"_s;
    QTest::newRow("di un valore vuoto") << condizione("", "MERGEFIELD Presso", " = \"\" \"solo\" \"presso\"")
                                        << u"solo"_s;
    // The value is D'Arco "Bis", with a space and quotes of its own. It must count as one operand:
    // read again as part of the instruction, it would fall apart into several words.
    QTest::newRow("di più parole") << condizione("", "MERGEFIELD Cognome", " &lt;&gt; \"\" \"pieno\" \"vuoto\"")
                                   << u"pieno"_s;
    // The first text begins in one paragraph and ends in the next, so the result has to keep the
    // break: "uno", newline, "due".
    QTest::newRow("di più paragrafi") << condizione("", "MERGEFIELD Sesso",
                                                    " = \"F\" \"uno</w:instrText></w:r></w:p><w:p><w:r><w:instrText>"
                                                    "due\" \"tre\"")
                                      << u"uno\ndue"_s;
    // Curly quotes delimit the operands here just as straight ones do. In the next row the text is
    // opened by a straight quote, so the curly ones inside it are ordinary characters and must be
    // kept, even though the text is split over three runs.
    QTest::newRow("con virgolette tonde")
        << condizione("“", "MERGEFIELD Sesso", "” = “F” “Cara collega” “Caro”") << u"Cara collega"_s;
    QTest::newRow("con virgolette tonde nel testo")
        << condizione("", "MERGEFIELD Sesso",
                      " = \"F\" \"la</w:instrText></w:r><w:r><w:instrText> “collega”</w:instrText></w:r><w:r>"
                      "<w:instrText>\" \"il\"")
        << u"la “collega”"_s;
    // The replacement takes away the spaces on both sides of IF, and the sign follows the field
    // directly. The parts must be told apart without any space between them.
    QTest::newRow("senza spazi")
        << condizione("", "MERGEFIELD Sesso", "= \"F\" \"Gentile\" \"Egregio\"").replace(" IF <", "IF<")
        << u"Gentile"_s;
    // Mora holds a euro sign, several spaces and "0,00". It must be compared as the number 0, with
    // a decimal comma: 0 > 0 is false, so the second text is chosen.
    QTest::newRow("di un importo") << condizione("", "MERGEFIELD Mora", " &gt; 0 \"con mora\" \"senza mora\"")
                                   << u"senza mora"_s;
    // F is not M and there is no second text, so the field gives nothing. The format switch at the
    // end must not be taken for the missing text.
    QTest::newRow("senza altrimenti") << condizione("", "MERGEFIELD Sesso", " = \"M\" \"o\" \\* MERGEFORMAT")
                                             + testo("-")
                                      << u"-"_s;
}

void TestStampaUnione::campiECondizioni()
{
    QFETCH(QByteArray, corpo);
    // Within this function the fetched column hides the helper testo.
    QFETCH(QString, testo);
    const DocumentoWord modello(salva(m_cartella, u"a.docx"_s, paragrafo(corpo)));
    const StampaUnione unione(modello, {u"Cognome"_s, u"Ravi/Elenco"_s, u"Presso"_s, u"Sesso"_s, u"Mora"_s});
    // The null string for Presso stands for an empty cell.
    const DocumentoWord lettera = unione.lettera({u"D'Arco \"Bis\""_s, u"Ravi"_s, {}, u"F"_s, u"€     0,00"_s});
    QCOMPARE(lettera.testo(), testo + u'\n');
}

void TestStampaUnione::condizioniIlleggibili_data()
{
    QTest::addColumn<QByteArray>("campo");
    // No inner field and no comparison sign: IF is followed by two empty texts alone.
    QTest::newRow("saved by LibreOffice") << condizione("", "", " \"\" \"\"");
    // The left side comes from a page number, which no column of the data can supply.
    QTest::newRow("no merge field") << condizione("", "PAGE", " = \"1\" \"Egregio\" \"\"");
    QTest::newRow("unknown sign") << condizione("", "MERGEFIELD Sesso", " == \"M\" \"Egregio\" \"Gentile\"");
}

// The word processor would show the text that the field had when it was saved: every woman becomes "Egregio".
void TestStampaUnione::condizioniIlleggibili()
{
    QFETCH(QByteArray, campo);
    DocumentoWord modello(salva(m_cartella, u"a.docx"_s, paragrafo(campo)));
    // The error must come from the constructor, before any row is merged. Linking the same
    // template to its data has to be refused as well.
    QVERIFY_THROWS_EXCEPTION(Errore, StampaUnione(modello, {u"Sesso"_s}));
    QVERIFY_THROWS_EXCEPTION(Errore, modello.collega(m_cartella.filePath(u"dati.xlsx"_s), u"Elenco"_s));
    // The body is plain text and the condition stands in the header, so the error shows that
    // headers are examined too.
    const DocumentoWord conTestata(salva(m_cartella, u"b.docx"_s, paragrafo(testo("a")), paragrafo(campo)));
    QVERIFY_THROWS_EXCEPTION(Errore, StampaUnione(conTestata, {u"Sesso"_s}));
}

void TestStampaUnione::regoleDiWord_data()
{
    QTest::addColumn<QByteArray>("campo");
    QTest::newRow("address") << campoUnione("ADDRESSBLOCK \\l 1040", "«BloccoIndirizzo»");
    QTest::newRow("greeting") << campoUnione("GREETINGLINE \\l 1040", "«FormulaApertura»");
    // SKIPIF makes Word leave out the rows that meet the condition. A merge that ignored it would
    // write letters for people who should get none, so the template is refused.
    QTest::newRow("some are left out") << condizione("", "MERGEFIELD Pagato", " = \"SI\"").replace(" IF ", " SKIPIF ");
}

void TestStampaUnione::regoleDiWord()
{
    QFETCH(QByteArray, campo);
    const DocumentoWord modello(salva(m_cartella, u"a.docx"_s, paragrafo(campo)));
    // Pagato is a known column, so a missing column cannot be the reason for the error in the
    // SKIPIF row.
    QVERIFY_THROWS_EXCEPTION(Errore, StampaUnione(modello, {u"Pagato"_s}));
}

void TestStampaUnione::condizioniComeColonne()
{
    DocumentoWord principale(
        salva(m_cartella, u"a.docx"_s,
              paragrafo(condizione("", "MERGEFIELD Sesso", " = \"M\" \"Egregio\" \"Gentile\"") + testo(" ")
                        + condizione("\"", "MERGEFIELD Nome", "\" = \"\" \"Collega\" \"amico\"")
                        + campoUnione("MERGEFIELD Nome"))));
    QStringList colonne{u"Sesso"_s, u"Nome"_s};
    std::vector<QStringList> righe{{u"F"_s, u"Anna"_s}, {u"M"_s, {}}};
    // Changes all three arguments: each condition in the document becomes a merge field, its name
    // is added to the columns, and its result to each row. For F and Anna the results are
    // "Gentile" and "amico"; for M and an empty name, "Egregio" and "Collega".
    StampaUnione::condizioniInColonne(principale, colonne, righe);
    QCOMPARE(colonne, (QStringList{u"Sesso"_s, u"Nome"_s, u"CONDIZIONE_1"_s, u"CONDIZIONE_2"_s}));
    QCOMPARE(righe, (std::vector<QStringList>{{u"F"_s, u"Anna"_s, u"Gentile"_s, u"amico"_s},
                                              {u"M"_s, {}, u"Egregio"_s, u"Collega"_s}}));
    principale.salva(m_cartella.filePath(u"b.docx"_s));
    const DocumentoWord salvato(m_cartella.filePath(u"b.docx"_s));
    // Merging the reopened file with the longer columns and rows must give what the conditions
    // would have given. "amicoAnna" has no space because the template has none between the second
    // condition and the name.
    QCOMPARE(StampaUnione(salvato, colonne).unisci(righe).testo(), u"Gentile amicoAnna\nEgregio Collega\n"_s);
}

void TestStampaUnione::indirizzoSenzaRigheVuote()
{
    const DocumentoWord modello(salva(m_cartella, u"a.docx"_s,
                                      paragrafo(campoUnione("MERGEFIELD Nome"))
                                          + paragrafo(campoUnione("MERGEFIELD Presso")) + paragrafo({})
                                          + paragrafo(campoUnione("MERGEFIELD Via"))));
    const StampaUnione unione(modello, {u"Nome"_s, u"Presso"_s, u"Via"_s});
    // The paragraph that holds only the empty Presso is dropped, while the one left blank in the
    // template stays: hence a single blank line before the street.
    QCOMPARE(unione.lettera({u"Anna"_s, {}, u"Via Po"_s}).testo(), u"Anna\n\nVia Po\n"_s);
    QCOMPARE(unione.lettera({u"Anna"_s, u"c/o Bo"_s, u"Via Po"_s}).testo(), u"Anna\nc/o Bo\n\nVia Po\n"_s);
    // Missing columns do not stop the constructor; the error comes when a letter is written, since
    // Presso and Via have no value.
    const StampaUnione incompleta(modello, {u"Nome"_s});
    QVERIFY_THROWS_EXCEPTION(Errore, incompleta.lettera({u"Anna"_s}));
}

void TestStampaUnione::punteggiaturaAccantoAlVuoto_data()
{
    QTest::addColumn<QString>("modello"); // capitals are fields
    QTest::addColumn<QString>("vuoti");
    QTest::addColumn<QString>("testo");
    QTest::newRow("nothing empty") << u"A, B - C (D)"_s << u""_s << u"a, b - c (d)"_s;
    // An empty value takes one neighbouring separator with it. Here the space after A goes and the
    // one after "per" stays; in the next row the dash before C goes and the space before "il"
    // stays.
    QTest::newRow("the first") << u"per A B, C"_s << u"A"_s << u"per b, c"_s;
    QTest::newRow("the last") << u"A, B - C il giorno"_s << u"C"_s << u"a, b il giorno"_s;
    // Of the two separators around B, the comma is kept and the bare space dropped. In the next
    // row a space, a dash and a comma lie between a and d once B and C are gone, and just the dash
    // is left.
    QTest::newRow("one between") << u"A, B C"_s << u"B"_s << u"a, c"_s;
    QTest::newRow("several") << u"A B - C, D"_s << u"BC"_s << u"a - d"_s;
    // With no value left, the separators between the fields go, but the text before the first
    // field keeps its final space.
    QTest::newRow("all") << u"via A, B C"_s << u"ABC"_s << u"via "_s;
    // Brackets around an empty value go with it, together with the space before them. Between two
    // values, as in the next row, one space must remain.
    QTest::newRow("in brackets") << u"a A (B), il C"_s << u"B"_s << u"a a, il c"_s;
    QTest::newRow("brackets between two") << u"A (B) C"_s << u"B"_s << u"a c"_s;
    // "tel." has letters, so it is not a separator and the commas around it stay as well. Tabs and
    // a line of underscores are likewise kept, since they lay out the page.
    QTest::newRow("words stay") << u"A, tel. B, fax C"_s << u"B"_s << u"a, tel. , fax c"_s;
    QTest::newRow("columns stay") << u"A\tB, \tC"_s << u"B"_s << u"a\t, \tc"_s;
    QTest::newRow("a line to write on") << u"A ________ B"_s << u"B"_s << u"a ________ "_s;
}

void TestStampaUnione::punteggiaturaAccantoAlVuoto()
{
    QFETCH(QString, modello);
    QFETCH(QString, vuoti);
    Word::Paragrafo riga;
    // Turns the pattern into runs: a capital becomes a field of its own, and the characters
    // between two capitals are gathered in one text run. "A, B" gives a field, the text ", " and a
    // second field.
    for (const QChar c : modello) {
        if (c.isUpper())
            riga.brani.push_back({.testo = u"MERGEFIELD "_s + c, .tipo = Word::Brano::Istruzione, .voci = {c}});
        else if (!riga.brani.empty() && riga.brani.back().tipo == Word::Brano::Testo)
            riga.brani.back().testo += c;
        else
            riga.brani.push_back({.testo = c});
    }
    QStringList valori;
    // Values follow the order of the columns A to D: an empty string for a letter named in vuoti,
    // otherwise the letter in lower case, so that a value cannot be confused with the name of its
    // field.
    for (const QChar campo : u"ABCD"_s)
        valori << (vuoti.contains(campo) ? QString() : QString(campo.toLower()));
    const StampaUnione unione(DocumentoWord(Word::Documento{.testo = {riga}}), {u"A"_s, u"B"_s, u"C"_s, u"D"_s});
    // The last newline only closes the paragraph; cutting it off lets the table list the bare
    // line.
    QTEST(unione.lettera(valori).testo().chopped(1), "testo");
}

void TestStampaUnione::soloIBraniUgualiSiUniscono()
{
    // A run of the given font size; prima is put inside the run, before its text.
    const auto brano = [](const QByteArray &corpo, const QByteArray &parola, const QByteArray &prima = {}) {
        return QByteArray("<w:r><w:rPr><w:sz w:val=\"" + corpo + "\"/></w:rPr>" + prima + "<w:t xml:space=\"preserve\">"
                          + parola + "</w:t></w:r>");
    };
    const DocumentoWord modello(
        salva(m_cartella, u"a.docx"_s,
              paragrafo(brano("20", "a ") + brano("20", "b") + brano("30", "c") + brano("30", "d", "<w:tab/>"))));
    const DocumentoWord lettera = StampaUnione(modello, {u"N"_s}).lettera({u"uno"_s});
    QCOMPARE(lettera.testo(), u"a bc\td\n"_s);
    lettera.salva(m_cartella.filePath(u"b.docx"_s));
    // Four runs become three: "a " and "b" both have size 20 and are joined, "c" differs in size,
    // and "d" has the size of "c" but a tab before its text. Searching for the tag with its
    // closing bracket leaves out the run properties, whose tag begins in the same way.
    QCOMPARE(Pacchetto(m_cartella.filePath(u"b.docx"_s)).leggi(u"word/document.xml"_s).count("<w:r>"), 3);
}

void TestStampaUnione::lettereCatalogoEtichette()
{
    const std::vector<QStringList> righe{{u"uno"_s}, {u"due"_s}, {u"tre"_s}};
    // Counts the section properties in the saved file. The tag is searched without its closing
    // bracket because it may carry attributes.
    const auto pagine = [this](const DocumentoWord &insieme) {
        insieme.salva(m_cartella.filePath(u"b.docx"_s));
        return Pacchetto(m_cartella.filePath(u"b.docx"_s)).leggi(u"word/document.xml"_s).count("<w:sectPr");
    };
    const StampaUnione lettere(DocumentoWord(salva(m_cartella, u"a.docx"_s, paragrafo(campoUnione("MERGEFIELD N")))),
                               {u"N"_s});
    // By default each letter is a section of its own, hence three; with DiSeguito the same text
    // flows on in a single section.
    const DocumentoWord insieme = lettere.unisci(righe);
    QCOMPARE(insieme.testo(), u"uno\ndue\ntre\n"_s);
    QCOMPARE(pagine(insieme), 3);
    const DocumentoWord catalogo = lettere.unisci(righe, DocumentoWord::DiSeguito);
    QCOMPARE(catalogo.testo(), u"uno\ndue\ntre\n"_s);
    QCOMPARE(pagine(catalogo), 1);

    const StampaUnione etichette(
        DocumentoWord(salva(m_cartella, u"e.docx"_s,
                            paragrafo(campoUnione("MERGEFIELD N") + testo("|") + campoUnione("NEXT")
                                      + campoUnione("MERGEFIELD N") + testo("|")))),
        {u"N"_s});
    // NEXT moves on to the following row inside the same copy, so a sheet uses two rows and three
    // rows need two sheets. On the second sheet the rows run out after "tre": the second field
    // stays empty, but its bar is still printed.
    const DocumentoWord fogli = etichette.unisci(righe);
    QCOMPARE(fogli.testo(), u"uno|due|\ntre||\n"_s);
    QCOMPARE(pagine(fogli), 2);
}

// LibreOffice drops the field NEXT when it saves a sheet of labels.
void TestStampaUnione::ogniCellaUnaPersona()
{
    const auto cella = [](const QByteArray &contenuto) { return QByteArray("<w:tc>" + contenuto + "</w:tc>"); };
    const QByteArray etichetta =
        cella(paragrafo(campoUnione("MERGEFIELD N")) + paragrafo(testo("di ") + campoUnione("MERGEFIELD N")));
    const auto foglio = [&](const QByteArray &seconda) {
        DocumentoWord documento(salva(m_cartella, u"e.docx"_s,
                                      "<w:tbl><w:tr>" + etichetta + cella(paragrafo(testo("-"))) + seconda
                                          + "</w:tr></w:tbl>" + paragrafo({})));
        // Must come before the merge is built, because it changes the document: a cell with fields
        // that follows another such cell is made to start with the next row.
        documento.separaEtichette();
        return StampaUnione(documento, {u"N"_s})
            .unisci(std::vector<QStringList>{{u"uno"_s}, {u"due"_s}, {u"tre"_s}})
            .testo();
    };
    // The cell with the dash has no field and uses up no row. On the second sheet the last label
    // has no person: its first paragraph, a lone empty field, is dropped, while "di " remains
    // because of its text.
    QCOMPARE(foglio(etichetta), u"uno\ndi uno\n-\ndue\ndi due\n\ntre\ndi tre\n-\ndi \n\n"_s);
    // This sheet already has a NEXT, so none is added: the field before it still shows the first
    // person, which gives "unodue".
    QCOMPARE(foglio(cella(paragrafo(campoUnione("MERGEFIELD N") + campoUnione("NEXT") + campoUnione("MERGEFIELD N")))),
             u"uno\ndi uno\n-\nunodue\n\ntre\ndi tre\n-\ntre\n\n"_s);
}

// The first letters are put away while the last are written: nobody must see a difference.
// A sheet from LibreOffice's "New > Labels": text boxes from the last to the first, each with a copy for older
// programs.
void TestStampaUnione::ogniCasellaUnaPersona()
{
    // A text box anchored at the given offsets, with its content written twice: in the drawing and
    // in the fallback. Both copies must count as one label, or a name would be used up by the
    // copy.
    const auto casella = [](int destra, int sotto) {
        const auto distanza = [](const QByteArray &verso, int quanto) {
            return "<wp:position" + verso + "><wp:posOffset>" + QByteArray::number(quanto)
                   + "</wp:posOffset></wp:position" + verso + '>';
        };
        const QByteArray etichetta =
            "<w:txbxContent>" + paragrafo(campoUnione("MERGEFIELD N")) + paragrafo(testo("-")) + "</w:txbxContent>";
        return "<w:r><mc:AlternateContent><mc:Choice><w:drawing><wp:anchor>" + distanza("H", destra)
               + distanza("V", sotto) + etichetta + "</wp:anchor></w:drawing></mc:Choice><mc:Fallback><w:pict>"
               + etichetta + "</w:pict></mc:Fallback></mc:AlternateContent></w:r>";
    };
    // In the file the boxes run from the bottom right to the top left. Names must follow the
    // position on the sheet instead: the first row of boxes from the left, then the second.
    DocumentoWord foglio(salva(m_cartella, u"a.docx"_s,
                               paragrafo(casella(1000, 2000) + casella(0, 2000) + casella(1000, 0) + casella(0, 0))));
    foglio.separaEtichette();
    std::vector<QStringList> righe;
    for (const QString &nome : {u"uno"_s, u"due"_s, u"tre"_s, u"quattro"_s, u"cinque"_s})
        righe.push_back({nome});
    const QString testo = StampaUnione(foglio, {u"N"_s}).unisci(righe).testo().remove(u'\n');
    // Five names on sheets of four boxes need two sheets. The second has "cinque" and three boxes
    // without a person, each left with its dash, hence four dashes at the end.
    QCOMPARE(testo, u"uno-due-tre-quattro-cinque----"_s);
}

void TestStampaUnione::migliaiaDiLettere()
{
    std::vector<QStringList> righe;
    QString attese;
    for (int i = 0; i < 250; ++i) {
        // The angle brackets and the ampersand are markup in XML, so they must be escaped on
        // writing and come back unchanged on reading.
        righe.push_back({u"<%1 & più>"_s.arg(i)});
        attese += righe.back().front() + u'\n';
    }
    const StampaUnione lettere(DocumentoWord(salva(m_cartella, u"a.docx"_s, paragrafo(campoUnione("MERGEFIELD N")))),
                               {u"N"_s});
    const QString percorso = m_cartella.filePath(u"b.docx"_s);
    for (const auto &[inizio, sezioni] : {std::pair(DocumentoWord::NuovaPagina, 250), {DocumentoWord::DiSeguito, 1}}) {
        DocumentoWord insieme = lettere.unisci(righe, inizio);
        // The order of the steps matters: saving and copying come before the text is read from
        // insieme itself, so that they work on letters still put away.
        insieme.salva(percorso);
        QCOMPARE(DocumentoWord(percorso).testo(), attese);
        const QByteArray scritto = Pacchetto(percorso).leggi(u"word/document.xml"_s);
        QCOMPARE(scritto.count("<w:sectPr"), sezioni);
        QCOMPARE(DocumentoWord(insieme).testo(), attese);
        QCOMPARE(insieme.testo(), attese); // which brings them all back
        // Saving again after the letters were brought back must give the same bytes, and a further
        // letter can still be added at the end.
        insieme.salva(percorso);
        QCOMPARE(Pacchetto(percorso).leggi(u"word/document.xml"_s), scritto);
        insieme.accoda(lettere.lettera({u"ultima"_s}), inizio);
        QCOMPARE(insieme.testo(), QString(attese + u"ultima\n"_s));
    }
}

void TestStampaUnione::ogniLetteraHaLaSuaTestata()
{
    const DocumentoWord modello(
        salva(m_cartella, u"a.docx"_s, paragrafo(campoUnione("MERGEFIELD N")), paragrafo(campoUnione("MERGEFIELD N"))));
    StampaUnione(modello, {u"N"_s})
        .unisci(std::vector<QStringList>{{u"uno"_s}, {u"due"_s}})
        .salva(m_cartella.filePath(u"b.docx"_s));
    const Pacchetto pacchetto(m_cartella.filePath(u"b.docx"_s));
    // Each letter needs a header part of its own; with a shared one, both letters would show the
    // same name.
    QVERIFY(pacchetto.leggi(u"word/header.xml"_s).contains(">uno<"));
    QVERIFY(pacchetto.leggi(u"word/2_header.xml"_s).contains(">due<"));
}

// The class is defined in a .cpp file, so the output of moc has to be included after it.
PROVA(TestStampaUnione)
#include "test_mail_merge.moc"
