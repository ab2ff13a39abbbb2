/*
 * Checks the templates written as marked-up text, which leggiModello turns into Word documents.
 * Most tests go through modello, which writes the text to a file, converts it, saves the result
 * and opens it again, so that what they check has survived the .docx format. They then fill in
 * fields, bookmarks, variables or merged rows and compare the plain text, or use cerca to query
 * the saved XML. The last test builds a document in memory and reads it back from a PDF, for which
 * it runs LibreOffice and pdftotext.
 */
#include "platform/documents/libreoffice.h"
#include "platform/documents/mail_merge.h"
#include "platform/documents/office_xml.h"
#include "platform/documents/template_text.h"
#include "platform/process/program.h"
#include "support/test_main.h"

class TestModelloTesto : public QObject
{
    Q_OBJECT

private slots:
    void campiESegnalibri();
    void braniAlSegnalibro();
    void parentesiAttornoAlVuoto();
    void unioneConVariabili();
    void collegatoAiSuoiDati();
    void difetti_data();
    void difetti();
    void unDocumentoDalNulla();

private:
    QString file(const QString &nome) const { return m_cartella.filePath(nome); }
    DocumentoWord modello(const QString &testo) const;
    // Of a saved document, the texts or values that the path finds in one of its parts.
    QStringList cerca(const DocumentoWord &documento, const QString &parte, const char *percorso) const;

    QTemporaryDir m_cartella;
};

DocumentoWord TestModelloTesto::modello(const QString &testo) const
{
    // The name matters: difetti expects it at the start of each error message. The file must be
    // closed before it is read, so that the text has reached the disk.
    QFile sorgente(file(u"prova.txt"_s));
    sorgente.open(QIODevice::WriteOnly);
    sorgente.write(testo.toUtf8());
    sorgente.close();
    DocumentoWord(leggiModello(sorgente.fileName())).salva(file(u"prova.docx"_s));
    return DocumentoWord(file(u"prova.docx"_s));
}

QStringList TestModelloTesto::cerca(const DocumentoWord &documento, const QString &parte, const char *percorso) const
{
    documento.salva(file(u"letto.docx"_s));
    const pugi::xml_document xml = leggiXml(Pacchetto(file(u"letto.docx"_s)).leggi(parte), parte);
    QStringList trovati;
    // A path may end in an attribute or in an element: the first gives its value, the second its
    // text.
    for (const pugi::xpath_node &nodo : xml.select_nodes(percorso))
        trovati << QString::fromUtf8(nodo.attribute() ? nodo.attribute().value() : nodo.node().text().get());
    return trovati;
}

void TestModelloTesto::campiESegnalibri()
{
    // In the template, a line that begins with # is left out, a backslash at the end of a line
    // joins it to the next, and a backslash before a brace or a bar makes it plain text. The blank
    // line adds no paragraph.
    DocumentoWord lettera =
        modello(u"# nota\n[destra] Per <b>{cogno}</b> \\\n & C. \\{sic\\}\n\n{luogo=in sede}{#qui}\n"
                "@tabella 40 40\n| {sede:} a\\|b | {urgente?} {giorno: lunedì; martedì} |"_s);
    // Fields are listed in the order of the text, and this position is the index used below: 0 is
    // cogno, 2 is sede, 4 is giorno. The bookmark qui is not a field.
    QCOMPARE(lettera.campi(), (QStringList{u"cogno"_s, u"luogo"_s, u"sede"_s, u"urgente"_s, u"giorno"_s}));
    lettera.imposta(0, u"D'Amico"_s);
    lettera.scriviAlSegnalibro(u"qui"_s, u"!"_s);
    QVERIFY2(lettera.testo().startsWith(u"Per D'Amico & C. {sic}\nin sede!\n a|b\n"_s), qPrintable(lettera.testo()));
    QCOMPARE(cerca(lettera, u"word/document.xml"_s, "//w:r[w:rPr/w:b]/w:t"), QStringList{u"D'Amico"_s});

    // The first entry added to the empty list becomes the result, and the second does not change
    // it. That one is added with a line break but chosen with a space in its place.
    lettera.aggiungiVoce(2, u"Via Roma 1"_s);
    lettera.aggiungiVoce(2, u"Via\nPo 2"_s);
    QCOMPARE(lettera.risultato(2), u"Via Roma 1"_s);
    lettera.imposta(2, u"Via Po 2"_s);
    QCOMPARE(lettera.risultato(2), u"Via Po 2"_s);
    // Never set, so it shows the first entry of its list. The field cogno has no list and must
    // refuse an entry.
    QCOMPARE(lettera.risultato(4), u"lunedì"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, lettera.aggiungiVoce(0, u"x"_s));
}

void TestModelloTesto::braniAlSegnalibro()
{
    DocumentoWord lettera = modello(u"[corpo 9] Prima {#partenza}dopo"_s);
    lettera.scriviAlSegnalibro(u"partenza"_s, {{.testo = u"ROSSI"_s, .grassetto = true},
                                               {u" nata a\t"_s},
                                               {.testo = u"Forlì\nCesena"_s, .grassetto = true, .sottolineato = true},
                                               {u" "_s}});
    QCOMPARE(lettera.testo(), u"Prima ROSSI nata a\tForlì\nCesena dopo\n"_s);
    const QString testo = u"word/document.xml"_s;
    QCOMPARE(cerca(lettera, testo, "//w:r[w:rPr/w:b]/w:t").join(u'|'), u"ROSSI|Forlì|Cesena"_s);
    // In the size of the text around, and in the order that Word demands.
    QCOMPARE(cerca(lettera, testo, "//w:r[w:rPr/w:b/following-sibling::w:sz[@w:val=18]/following-sibling::w:u]/w:t")
                 .join(u'|'),
             u"Forlì|Cesena"_s);

    DocumentoWord soci = modello(u"[unito] Soci: {#soci=Nessuno}\nFine: {#fine=Nessuna}\n{#studi}"_s);
    // Writing at a bookmark replaces its default text; fine is never written, so "Nessuna" stays.
    soci.scriviAlSegnalibro(u"soci"_s, u"Anna"_s);
    soci.scriviAlSegnalibro(u"studi"_s, {{.testo = u"Alfa\nsede\n"_s, .unito = true}, {u"\nBeta"_s}});
    QCOMPARE(soci.testo(), u"Soci: Anna\nFine: Nessuna\nAlfa\nsede\n\nBeta\n"_s);
    // Only paragraphs marked unito are kept with the next one: the first line of the template, and
    // "Alfa" and "sede" from the run written at the bookmark. "Beta" comes from a run without the
    // mark.
    QCOMPARE(cerca(soci, testo, "//w:p[w:pPr/w:keepNext]/w:r/w:t").join(u'|'), u"Soci: |Anna|Alfa|sede"_s);
}

// Also where a later value comes after an empty one.
void TestModelloTesto::parentesiAttornoAlVuoto()
{
    DocumentoWord lettera = modello(u"a {comune}~({prov}), il \\~ ({altro})"_s);
    // One document takes the four values in turn, so brackets removed for an empty value must come
    // back for the next. The tilde is a non-breaking space and goes with the brackets; a value of
    // one space also removes them but leaves a plain space.
    for (const auto &[provincia, testo] : {std::pair(u"BO"_s, u"IMOLA\u00a0(BO)"_s),
                                           {{}, u"IMOLA"_s},
                                           {u" "_s, u"IMOLA "_s},
                                           {u"RA"_s, u"IMOLA\u00a0(RA)"_s}}) {
        lettera.imposta(0, u"IMOLA"_s);
        lettera.imposta(1, provincia);
        lettera.imposta(2, u"x"_s);
        QCOMPARE(lettera.testo(), u"a %1, il ~ (x)\n"_s.arg(testo));
    }
}

void TestModelloTesto::unioneConVariabili()
{
    DocumentoWord principale =
        modello(u"@testata\n{$Ente}\n@testo\n{$Oggi} «Nome»\n«Presso \\b \"c/o \"»\ne <prossimo>«Nome»"_s);
    principale.impostaVariabili({{u"Ente"_s, u"Ordine <1>"_s}, {u"Oggi"_s, u"16/03"_s}});
    const std::vector<QStringList> righe{{u"Anna"_s, u"Ugo"_s}, {u"Bice"_s, {}}, {u"Ciro"_s, {}}};
    const DocumentoWord unite = StampaUnione(principale, {u"Nome"_s, u"Presso"_s}).unisci(righe);
    // Each letter uses two rows because of the step to the next one. In the second, Ciro has no
    // Presso, so that line is dropped, and no row is left for the last name.
    QCOMPARE(unite.testo(), u"16/03 Anna\nc/o Ugo\ne Bice\n16/03 Ciro\ne \n"_s);
    QCOMPARE(cerca(unite, u"word/header.xml"_s, "//w:t"), QStringList{u"Ordine <1>"_s});
}

void TestModelloTesto::collegatoAiSuoiDati()
{
    DocumentoWord principale = modello(u"«Nome»"_s);
    // Protected before it is linked: the merge settings must still be written ahead of the
    // protection, which the path below demands.
    principale.proteggi();
    const QTemporaryDir dati(QDir::temp().filePath(u"datiXXXXXX"_s));
    principale.collega(dati.filePath(u"vecchi.xlsx"_s), u"Vecchi"_s);
    // Linking again must replace the first link, so nothing of "Vecchi" may be found. The space in
    // the file name tests the encoding as %20.
    principale.collega(dati.filePath(u"i solleciti.xls"_s), u"Elenco"_s);
    const QString impostazioni = u"word/settings.xml"_s;
    const QString file = u"file://"_s + dati.filePath(u"i%20solleciti"_s);
    // Two queries are stored: one names the sheet alone, the other the .odb file by its encoded
    // address. Dots separate the parts of that name, so those within the address are written as
    // %2E.
    QCOMPARE(cerca(principale, impostazioni, "//w:mailMerge[following-sibling::w:documentProtection]//w:query/@w:val"),
             (QStringList{u"SELECT * FROM `Elenco$`"_s,
                          u"SELECT * FROM "_s + QString(file).replace(u'.', u"%2E"_s) + u"%2Eodb.dbo.Elenco$"_s}));
    QCOMPARE(cerca(principale, relazioniDi(impostazioni), "//@Target"), QStringList{file + u".xls"_s});
    // Linking also writes this database file beside the data, and it must point to the
    // spreadsheet.
    QVERIFY(Pacchetto(dati.filePath(u"i solleciti.odb"_s)).leggi(u"content.xml"_s).contains(file.toUtf8() + ".xls"));
    QCOMPARE(cerca(principale, relazioniDi(impostazioni), "//@Id"),
             cerca(principale, impostazioni, "//w:dataSource/@r:id"));
    // What is merged here asks for no data when it is opened.
    const DocumentoWord lettera = StampaUnione(principale, {u"Nome"_s}).lettera({u"Anna"_s});
    QVERIFY(cerca(lettera, impostazioni, "//w:mailMerge").isEmpty());
}

void TestModelloTesto::difetti_data()
{
    QTest::addColumn<QString>("riga");
    QTest::addColumn<QString>("difetto");
    QTest::newRow("graffa") << u"Gentile {cogno"_s << u"il segno { è rimasto solo"_s;
    QTest::newRow("nome") << u"{due parole}"_s << u"campo non valido {due parole}"_s;
    QTest::newRow("segno") << u"<g>"_s << u"segno sconosciuto <g>"_s;
    QTest::newRow("stile") << u"[grasetto] a"_s << u"parola sconosciuta 'grasetto'"_s;
    QTest::newRow("comando") << u"@margine 1"_s << u"parola sconosciuta 'margine'"_s;
    QTest::newRow("misura") << u"@pagina 210 alta"_s << u"'alta' non è un numero"_s;
    // The table opened in difetti has two columns, and this row has three cells.
    QTest::newRow("celle") << u"| a | b | c |"_s << u"la tabella ha 2 colonne"_s;
}

void TestModelloTesto::difetti()
{
    QFETCH(QString, riga);
    QFETCH(QString, difetto);
    try {
        // The faulty line comes after the table command, hence "riga 2" in each message.
        modello(u"@tabella 10 10\n"_s + riga);
        QFAIL("nessun errore");
    } catch (const Errore &errore) {
        QCOMPARE(QString::fromUtf8(errore.what()), u"prova.txt, riga 2: "_s + difetto);
    }
}

// As a word processor shows it: heading, the table's own heading and the page's number on every page.
void TestModelloTesto::unDocumentoDalNulla()
{
    Word::Tabella tabella{{60, 100}};
    tabella.aggiungi({u"Destinatario"_s, u"Indirizzo"_s});
    // Seventy rows are too many for one page but end on the second, which the checks below rely
    // on.
    for (int i = 1; i <= 70; ++i)
        tabella.aggiungi({u"Iscritto %1"_s.arg(i), u"<a&b>"_s});
    DocumentoWord elenco(Word::Documento{.testata = {Word::Paragrafo{{{.testo = u"Elenco"_s, .corpo = 14}}}},
                                         .piede = {Word::Paragrafo{{{u"pag. "_s}, Word::numeroPagina}, Qt::AlignRight}},
                                         .testo = {tabella}});
    // No such data file exists, and the conversion must succeed all the same.
    elenco.collega(file(u"dati.xls"_s), u"Elenco"_s);
    elenco.salva(file(u"elenco.docx"_s));
    LibreOffice::converti(file(u"elenco.docx"_s), file(u"elenco.pdf"_s));
    // Reads from page 2 to the end of the PDF and prints to standard output. As no last page is
    // given, the final check also proves that there is no third page.
    const Programma lettura{u"pdftotext"_s, {u"-layout"_s, u"-f"_s, u"2"_s, file(u"elenco.pdf"_s), u"-"_s}};
    const QByteArray seconda = lettura.leggi().simplified();
    QVERIFY2(seconda.startsWith("Elenco Destinatario Indirizzo Iscritto"), seconda.constData());
    QVERIFY2(seconda.endsWith("Iscritto 70 <a&b> pag. 2"), seconda.constData());
}

PROVA(TestModelloTesto)
#include "test_template_text.moc"
