/*
 * Builds small Word files with the helpers salva, paragrafo, testo and campo, changes them through
 * DocumentoWord and checks what comes out. Most tests go the same way: write a sample into the
 * shared temporary folder, open it, fill or extend it in memory, save it under a name and open
 * that again. Where the text alone does not show the result, the parts of the saved archive are
 * read raw with Pacchetto. Fields are addressed by their position in the document, counted from
 * zero, bookmarks by their name. The last test measures the time for a thousand letters.
 */
#include "platform/documents/office_xml.h"
#include "platform/documents/sample_documents.h"
#include "platform/documents/word_labels.h"
#include "platform/values/error.h"
#include "support/test_main.h"

using namespace Campione;

class TestDocumentoWord : public QObject
{
    Q_OBJECT

private slots:
    void campiInOrdineERiempiti();
    void valoriConSegniParticolari();
    void risultatoSuPiuParagrafi();
    void campoMaiRiempitoElenchiECaselle();
    void campoInCuiSiScrivevaPerUltimo();
    void testoDavantiEProtezione();
    void segnalibri();
    void unitiConIlLoroAspetto();
    void elenchiEPagineComincianoComeNelModello();
    void partiNumerate();
    void tipoDelleRelazioniAggiunte();
    void ilTipoSegueIlNome();
    void fileGuastoENessunMezzoFile();
    void troppiElementi();
    void etichetteDaUnaPaginaSmisurata();
    void milleLettere();

private:
    // Shared by the tests, which write over each other's a.docx and b.docx, so a test has to save
    // its own sample before it opens one. Names that must be missing, such as manca.docx, may not
    // be created by another test.
    QTemporaryDir m_cartella;
};

void TestDocumentoWord::campiInOrdineERiempiti()
{
    // The third field sits in a table cell and differs from the first only in its capital letter.
    const DocumentoWord modello(salva(m_cartella, u"a.docx"_s,
                                      paragrafo(testo("Gentile ") + campo("Nome") + testo(" ") + campo("cognome"))
                                          + "<w:tbl><w:tr><w:tc>" + paragrafo(campo("nome"))
                                          + "</w:tc></w:tr></w:tbl>"));
    // The list follows the order of the document, goes into tables, and keeps names as they are
    // written, doubles included.
    QCOMPARE(modello.campi(), (QStringList{u"Nome"_s, u"cognome"_s, u"nome"_s}));
    // The search ignores case and gives the first match: NOME fits fields 0 and 2, and 0 is
    // returned. A part of a name, as in the next check, finds nothing and gives -1.
    QCOMPARE(modello.campo(u"NOME"), 0);
    QCOMPARE(modello.campo(u"nom"), -1);

    // One template serves many letters, so filling a copy may not touch the document it was copied
    // from. The last check of this test holds that rule.
    DocumentoWord lettera = modello;
    lettera.imposta(0, u"Anna"_s);
    lettera.imposta(1, u"Rossi"_s);
    lettera.salva(m_cartella.filePath(u"b.docx"_s));
    const DocumentoWord riletta(m_cartella.filePath(u"b.docx"_s));
    // Field 2 was left alone and keeps its five blanks, though field 0 has the same name but for
    // the case: a value goes to one position, not to a name.
    QCOMPARE(riletta.testo(), u"Gentile Anna Rossi\n     \n"_s);
    QCOMPARE(riletta.campi(), modello.campi()); // still there, for who goes on writing
    QCOMPARE(modello.risultato(0), u"     "_s); // the template stays as it was
}

void TestDocumentoWord::valoriConSegniParticolari()
{
    DocumentoWord lettera(salva(m_cartella, u"a.docx"_s, paragrafo(campo("x"))));
    // Characters that XML reserves, the three kinds of line end and tab, a control character that
    // XML 1.0 forbids, and a sign that takes two UTF-16 units.
    lettera.imposta(0, u"Città <\"è\"> & C.\r\nvia\tRoma\rFine\u0007 € 𝄞"_s);
    lettera.salva(m_cartella.filePath(u"b.docx"_s));
    // CR LF and a lone CR both come back as one line feed, and the tab stays. U+0007 is dropped,
    // since a file with it inside would not be well-formed XML.
    QCOMPARE(DocumentoWord(m_cartella.filePath(u"b.docx"_s)).risultato(0),
             u"Città <\"è\"> & C.\nvia\tRoma\nFine € 𝄞"_s);
}

void TestDocumentoWord::risultatoSuPiuParagrafi()
{
    QByteArray diviso = campo("x", "prima riga");
    // Closes the paragraph in the middle of the field's result and opens another, so that the
    // field begins in one paragraph and ends in the next.
    diviso.replace("prima riga</w:t></w:r>", "prima riga</w:t></w:r></w:p><w:p><w:r><w:t>seconda</w:t></w:r>");
    DocumentoWord lettera(salva(m_cartella, u"a.docx"_s, paragrafo(testo("A ") + diviso + testo(" Z"))));
    lettera.imposta(0, u"unica"_s);
    // The new value takes the place of both halves and of the paragraph break between them: a
    // single line is left, with " Z" still behind the field.
    QCOMPARE(lettera.testo(), u"A unica Z\n"_s);
}

void TestDocumentoWord::campoMaiRiempitoElenchiECaselle()
{
    // A field with only its begin and end marks: no separator and no run for a result, so there is
    // no place yet where a value could go.
    const auto campoDi = [](const QByteArray &nome, const QByteArray &tipo) {
        return "<w:r><w:fldChar w:fldCharType=\"begin\"><w:ffData><w:name w:val=\"" + nome + "\"/>" + tipo
               + "</w:ffData></w:fldChar></w:r><w:r><w:fldChar w:fldCharType=\"end\"/></w:r>";
    };
    DocumentoWord lettera(salva(
        m_cartella, u"a.docx"_s,
        paragrafo(campoDi("testo", "<w:textInput/>")
                  + campoDi("lista", "<w:ddList><w:listEntry w:val=\"Uno\"/><w:listEntry w:val=\"Due\"/></w:ddList>")
                  + campoDi("casella", "<w:checkBox/>"))));
    QCOMPARE(lettera.risultato(0), QString());
    // Twice, because the two rounds differ: the first has to create the place for the result, the
    // second has to replace what the first wrote and not add to it.
    for (const QString &valore : {u"primo"_s, u"secondo"_s}) {
        lettera.imposta(0, valore);
        QCOMPARE(lettera.testo(), valore + u'\n');
    }
    // Entries are compared without regard to case, so "due" finds "Due". The file stores the
    // position counted from zero, hence the 1 expected below.
    lettera.imposta(1, u"due"_s);
    lettera.imposta(2, u"1"_s);
    // A value that is not in the list is refused, and the choice made before it stays: the file
    // saved afterwards still holds entry 1.
    QVERIFY_THROWS_EXCEPTION(Errore, lettera.imposta(1, u"tre"_s));
    lettera.salva(m_cartella.filePath(u"b.docx"_s));
    const QByteArray testo = Pacchetto(m_cartella.filePath(u"b.docx"_s)).leggi(u"word/document.xml"_s);
    QVERIFY(testo.contains("<w:result w:val=\"1\"/>") && testo.contains("<w:checked w:val=\"1\"/>"));
}

// As LibreOffice makes it from a .doc.
void TestDocumentoWord::campoInCuiSiScrivevaPerUltimo()
{
    const QByteArray codice = "</w:instrText></w:r>";
    // Puts the start of a bookmark between the field's instruction and its result. The field must
    // then be known by that bookmark, cogno, and not by _GoBack, the name Word keeps for the place
    // of the last edit.
    const QByteArray trovato =
        campo("_GoBack").replace(codice, codice + "<w:bookmarkStart w:id=\"0\" w:name=\"cogno\"/><w:r/>");
    QCOMPARE(DocumentoWord(salva(m_cartella, u"a.docx"_s, paragrafo(trovato))).campi(), QStringList{u"cogno"_s});
}

void TestDocumentoWord::testoDavantiEProtezione()
{
    DocumentoWord lettera(salva(m_cartella, u"a.docx"_s, paragrafo(testo("A ") + campo("x"))));
    QVERIFY(!lettera.protetto());
    // The text goes in front of the field and outside it, so emptying the field on the next line
    // leaves "lungo" standing.
    lettera.inserisciPrima(0, u"lungo"_s);
    lettera.imposta(0, {});
    lettera.proteggi();
    // The protection has to travel with a copy, and a constant document must be able to save
    // itself.
    const DocumentoWord copia = lettera;
    copia.salva(m_cartella.filePath(u"b.docx"_s));
    const DocumentoWord riletta(m_cartella.filePath(u"b.docx"_s));
    QVERIFY(riletta.protetto());
    QCOMPARE(riletta.testo(), u"A lungo\n"_s);
    QCOMPARE(riletta.risultato(0), QString());
    // The settings keep the order that word processors insist on.
    const QByteArray impostazioni = Pacchetto(m_cartella.filePath(u"b.docx"_s)).leggi(u"word/settings.xml"_s);
    // If the protection were missing, indexOf would give -1 for it and this check would fail, so
    // the two lines test its presence as well as its place.
    QVERIFY(impostazioni.indexOf("w:zoom") < impostazioni.indexOf("w:documentProtection"));
    QVERIFY(impostazioni.indexOf("w:documentProtection") < impostazioni.indexOf("w:defaultTabStop"));
}

void TestDocumentoWord::segnalibri()
{
    // The bookmark encloses the words "(qui)", which only hold the place. The id ties its end to
    // its start.
    const QByteArray segno =
        "<w:bookmarkStart w:id=\"7\" w:name=\"elenco\"/>" + testo("(qui)") + "<w:bookmarkEnd w:id=\"7\"/>";
    const QString percorso =
        salva(m_cartella, u"a.docx"_s,
              paragrafo(testo("Soci: ") + segno + testo(" Fine."), "<w:jc w:val=\"both\"/>") + paragrafo(campo("x")));
    DocumentoWord lettera(percorso);
    QVERIFY(lettera.contieneSegnalibro(u"Elenco"_s));
    QVERIFY(!lettera.contieneSegnalibro(u"altro"_s));
    // The first writing replaces the words inside the bookmark. Later ones are added behind it, so
    // a list can be written piece by piece.
    lettera.scriviAlSegnalibro(u"elenco"_s, u"uno"_s);
    QCOMPARE(lettera.testo(), u"Soci: uno Fine.\n     \n"_s);
    lettera.scriviAlSegnalibro(u"elenco"_s, u",\ndue\ntre"_s); // goes on after what was written
    QCOMPARE(lettera.testo(), u"Soci: uno,\ndue\ntre Fine.\n     \n"_s);
    // The line breaks written above must not shift the fields: index 0 still means the one in the
    // following paragraph.
    lettera.imposta(0, u"campo"_s);
    QVERIFY(lettera.testo().endsWith(u"campo\n"_s));
    QVERIFY_THROWS_EXCEPTION(Errore, lettera.scriviAlSegnalibro(u"altro"_s, u"x"_s));

    // Opened anew from the same file, which was not saved over, so the bookmark holds its first
    // words again.
    DocumentoWord tabella(percorso);
    // A table cannot stand inside a paragraph, so the paragraph is split around it: "Soci: "
    // before, the four cells row by row, each ending its own line, then " Fine." after.
    tabella.inserisciAlSegnalibro(u"elenco"_s, {{u"Nome"_s, u"Anno"_s}, {u"Anna"_s, u"2026"_s}});
    QCOMPARE(tabella.testo(), u"Soci: \nNome\nAnno\nAnna\n2026\n Fine.\n     \n"_s);
}

void TestDocumentoWord::unitiConIlLoroAspetto()
{
    // Makes a document whose style has the given font size, in half points: 20 is 10 pt, 28 is 14
    // pt. The style keeps its name whatever the size, which is what sets up the clash.
    const auto documento = [&](const QString &nome, const QByteArray &grandezza) {
        const QString percorso = salva(m_cartella, nome, paragrafo(testo("testo")));
        Pacchetto pacchetto(percorso);
        const QString stili = u"word/styles.xml"_s;
        pacchetto.scrivi(stili, pacchetto.leggi(stili).replace("</w:style>", "<w:rPr><w:sz w:val=\"" + grandezza
                                                                                 + "\"/></w:rPr></w:style>"));
        pacchetto.salva(percorso);
        return DocumentoWord(percorso);
    };
    DocumentoWord insieme = documento(u"a.docx"_s, "20");
    // The first document has size 20. The next one, also 20, can share its style. The first with
    // 28 brings a second style, Normal_2, and the last finds that one and uses it again: two
    // styles in all, and two paragraphs that point to Normal_2. Each turn writes b.docx anew, so
    // what was appended before may not depend on that file.
    for (const char *grandezza : {"20", "28", "28"})
        insieme.accoda(documento(u"b.docx"_s, grandezza));
    insieme.salva(m_cartella.filePath(u"c.docx"_s));
    const Pacchetto pacchetto(m_cartella.filePath(u"c.docx"_s));
    // The same style stays one; a different one of the same name comes along once.
    QCOMPARE(pacchetto.leggi(u"word/styles.xml"_s).count("<w:style "), 2);
    QCOMPARE(pacchetto.leggi(u"word/document.xml"_s).count("<w:pStyle w:val=\"Normal_2\"/>"), 2);
}

// In every letter, not in the first alone.
void TestDocumentoWord::elenchiEPagineComincianoComeNelModello()
{
    const QString percorso =
        salva(m_cartella, u"a.docx"_s, paragrafo(testo("punto"), "<w:numPr><w:numId w:val=\"1\"/></w:numPr>"),
              paragrafo(campoUnione("PAGE")));
    // For each part, the closing tag to look for and the start value to put just before it: a list
    // that begins at 5 and pages that begin at 0.
    struct
    {
        QString parte;
        QByteArray prima, inizio;
    } const inizi[]{{u"word/numbering.xml"_s, "</w:num>",
                     "<w:lvlOverride w:ilvl=\"0\"><w:startOverride w:val=\"5\"/></w:lvlOverride>"},
                    {u"word/document.xml"_s, "</w:sectPr>", "<w:pgNumType w:start=\"0\"/>"}};
    Pacchetto pacchetto(percorso);
    for (const auto &[parte, prima, inizio] : inizi)
        pacchetto.scrivi(parte, pacchetto.leggi(parte).replace(prima, inizio + prima));
    pacchetto.salva(percorso);
    const DocumentoWord lettera(percorso);
    // Appends the letter to a copy of itself, the way a run of letters is joined into one
    // document.
    DocumentoWord insieme = lettera;
    insieme.accoda(lettera);
    insieme.salva(percorso);
    // Each letter needs a numbering and a section of its own that carry the start. With one
    // numbering for both, the item of the second letter would be 6 and not 5.
    for (const auto &[parte, prima, inizio] : inizi)
        QCOMPARE(Pacchetto(percorso).leggi(parte).count(inizio), 2);
}

// As Word on the web.
void TestDocumentoWord::partiNumerate()
{
    const Pacchetto solito(salva(m_cartella, u"a.docx"_s, paragrafo(testo("testo"))));
    Pacchetto numerato;
    // Renames the settings to settings2.xml, both in the name of the part and wherever another
    // part refers to it, so the package stays consistent and only the usual name is gone.
    for (const QString &parte : solito.parti())
        numerato.scrivi(QString(parte).replace(u"settings."_s, u"settings2."_s),
                        solito.leggi(parte).replace("settings.xml", "settings2.xml"));
    const QString percorso = m_cartella.filePath(u"b.docx"_s);
    numerato.salva(percorso);
    DocumentoWord lettera(percorso);
    lettera.proteggi();
    lettera.salva(percorso);
    QVERIFY(DocumentoWord(percorso).protetto());
    const Pacchetto salvato(percorso);
    // The zoom shows that the protection was added to the settings already there and not to new,
    // empty ones. They are now under the usual name, and the document's relation must point there
    // too.
    QVERIFY(salvato.leggi(u"word/settings.xml"_s).contains("w:zoom"));
    QVERIFY(salvato.leggi(u"word/_rels/document.xml.rels"_s).contains("\"/word/settings.xml\""));
}

void TestDocumentoWord::tipoDelleRelazioniAggiunte()
{
    const QString percorso = salva(m_cartella, u"a.docx"_s, paragrafo(testo("testo")));
    const QString tipi = u"[Content_Types].xml"_s;
    Pacchetto pacchetto(percorso);
    // Takes the content type of .rels files out of the package. The link made below adds a part of
    // that kind, so the type has to be declared again.
    pacchetto.scrivi(tipi, pacchetto.leggi(tipi).replace("<Default Extension=\"rels\"", "<Default Extension=\"png\""));
    pacchetto.salva(percorso);
    DocumentoWord circolare(percorso);
    // The workbook is not created here: linking has to work from its path and the sheet name
    // alone.
    circolare.collega(m_cartella.filePath(u"dati.xlsx"_s), u"Elenco"_s); // its settings had no relations
    circolare.salva(percorso);
    QVERIFY(Pacchetto(percorso).leggi(tipi).contains("Extension=\"rels\""));
}

void TestDocumentoWord::ilTipoSegueIlNome()
{
    const auto tipo = [this](const QString &nome) {
        return Pacchetto(m_cartella.filePath(nome)).leggi(u"[Content_Types].xml"_s);
    };
    // The main part declares whether it is a document or a template, and Word expects that to
    // agree with the extension. Saving under another name must therefore change the type, here
    // from .docx to .dotx and then back.
    DocumentoWord(salva(m_cartella, u"a.docx"_s, paragrafo(testo("a")))).salva(m_cartella.filePath(u"b.dotx"_s));
    QVERIFY(tipo(u"b.dotx"_s).contains("template.main"));
    DocumentoWord(m_cartella.filePath(u"b.dotx"_s)).salva(m_cartella.filePath(u"c.docx"_s));
    QVERIFY(tipo(u"c.docx"_s).contains("document.main") && !tipo(u"c.docx"_s).contains("template.main"));
}

void TestDocumentoWord::fileGuastoENessunMezzoFile()
{
    // Gives the text of the error, or an empty string if the document opens. The checks below want
    // the file's name in it, so the user knows which one is meant.
    const auto motivo = [](const QString &percorso) {
        try {
            DocumentoWord documento(percorso);
            return QString();
        } catch (const Errore &errore) {
            return QString::fromUtf8(errore.what());
        }
    };
    QVERIFY(motivo(m_cartella.filePath(u"manca.docx"_s)).contains(u"manca.docx"_s));
    QFile rotto(m_cartella.filePath(u"rotto.docx"_s));
    QVERIFY(rotto.open(QIODevice::WriteOnly));
    // The first four bytes are the right ones for a zip archive and the rest is not, so a look at
    // the signature alone would let it pass.
    rotto.write("PK\x03\x04 non è uno zip");
    // Closed first, so that the bytes are on disk when the file is opened for reading.
    rotto.close();
    QVERIFY(motivo(rotto.fileName()).contains(u"rotto.docx"_s));

    const DocumentoWord buono(salva(m_cartella, u"a.docx"_s, paragrafo(campo("x"))));
    // The folder nessuna does not exist, so saving must throw, and nothing may be left at that
    // path.
    const QString altrove = m_cartella.filePath(u"nessuna/b.docx"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, buono.salva(altrove));
    QVERIFY(!QFile::exists(altrove));
}

// Six gigabytes of memory for one that is small in its archive.
void TestDocumentoWord::troppiElementi()
{
    QVERIFY_THROWS_EXCEPTION(Errore, leggiXml("<a>" + QByteArray("<b/>").repeated(20'000'001) + "</a>", {}));
}

void TestDocumentoWord::etichetteDaUnaPaginaSmisurata()
{
    // A width too large for 32 bits and a height that is no number at all.
    DocumentoWord etichette(
        salva(m_cartella, u"a.docx"_s, R"(<w:sectPr><w:pgSz w:w="99999999999" w:h="nan"/></w:sectPr>)"));
    // In millimetres: two inches by one.
    etichette.affianca({.etichetta = {50.8, 25.4}});
    etichette.salva(m_cartella.filePath(u"b.docx"_s));
    const QByteArray testo = Pacchetto(m_cartella.filePath(u"b.docx"_s)).leggi(u"word/document.xml"_s);
    // Page sizes count in twentieths of a point, 1440 to the inch. The width is held at 22 inches,
    // 22 x 1440 = 31680, and the height comes out as one inch.
    QVERIFY(testo.contains(R"(<w:pgSz w:w="31680" w:h="1440")"));
}

void TestDocumentoWord::milleLettere()
{
    QByteArray corpo;
    for (int i = 0; i < 60; ++i)
        corpo +=
            paragrafo(testo("Un testo come quello di una lettera qualsiasi ") + campo("campo" + QByteArray::number(i)));
    const DocumentoWord modello(salva(m_cartella, u"a.docx"_s, corpo));
    // Saving does not create folders, so this one has to be there before the loop.
    QDir(m_cartella.path()).mkdir(u"lettere"_s);
    QElapsedTimer orologio;
    orologio.start();
    for (int numero = 0; numero < 1000; ++numero) {
        // The template is opened and parsed once, outside the loop. Each letter starts from a
        // copy, so the time measured is that of copying, filling and saving.
        DocumentoWord lettera = modello;
        for (int campo = 0; campo < 60; ++campo)
            lettera.imposta(campo, u"Valore %1"_s.arg(numero));
        lettera.salva(m_cartella.filePath(u"lettere/%1.docx"_s.arg(numero)));
    }
    qInfo() << "1000 letters of 60 fields in" << orologio.elapsed() << "ms";
    // The last field of the last letter, to be sure that the speed was not gained by leaving
    // something out.
    QCOMPARE(DocumentoWord(m_cartella.filePath(u"lettere/999.docx"_s)).risultato(59), u"Valore 999"_s);
    QVERIFY(orologio.elapsed() < 20000); // about 1 s on a machine that does nothing else
}

PROVA(TestDocumentoWord)
#include "test_word_document.moc"
