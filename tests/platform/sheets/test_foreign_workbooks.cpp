/*
 * Reads workbooks that ScrittoreFogli would not produce and checks that Foglio::leggi either gets
 * the right cells or refuses with an error that names the file. libro() packs the given rows into
 * a minimal workbook, part by part, and rifiuto() turns the attempt to read a file into text.
 * Other tests change a file after it was saved, or have LibreOffice convert it to the old format
 * first.
 */
#include "platform/documents/libreoffice.h"
#include "platform/documents/package.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/files.h"
#include "support/test_main.h"

// Workbooks as other programs write them, and as nobody should.
class TestFogliAltrui : public QObject
{
    Q_OBJECT

private slots:
    void prefissiECodici();
    void unaDataCheNonCE();
    void guasti_data();
    void guasti();
    void sommaDiControllo();
    void vecchioFormato();
    void vecchioFormatoSovrascritto();

private:
    QString libro(const QByteArray &righe);
    static QString rifiuto(const QString &percorso);

    QTemporaryDir m_cartella;
};

// Writes the same altrui.xlsx at each call, so the path is good for one workbook at a time. The
// rows go after a heading row, "Titolo".
QString TestFogliAltrui::libro(const QByteArray &righe)
{
    const QByteArray base = "http://schemas.openxmlformats.org/";
    // The main namespace is declared twice, as the default and as x, so <row> and <x:row> are the
    // same element. The reader must go by namespace and not by prefix, also for rel:id.
    const QByteArray spazi = " xmlns='" + base + "spreadsheetml/2006/main' xmlns:x='" + base
                             + "spreadsheetml/2006/main' xmlns:rel='" + base + "officeDocument/2006/relationships'";
    const auto relazione = [&base](const QByteArray &tipo, const QByteArray &meta) -> QByteArray {
        return "<Relationships xmlns='" + base + "package/2006/relationships'><Relationship Id='a' Type='" + base
               + "officeDocument/2006/relationships/" + tipo + "' Target='" + meta + "'/></Relationships>";
    };
    const QByteArray tipo = "' ContentType='application/vnd.openxmlformats-officedocument.spreadsheetml.";
    Pacchetto pacchetto;
    pacchetto.scrivi(u"[Content_Types].xml"_s, "<Types xmlns='" + base
                                                   + "package/2006/content-types'>"
                                                     "<Override PartName='/xl/workbook.xml"
                                                   + tipo + "sheet.main+xml'/></Types>");
    pacchetto.scrivi(u"_rels/.rels"_s, relazione("officeDocument", "xl/workbook.xml"));
    // The sheet is called uno.xml and can be found only through this relationship.
    pacchetto.scrivi(u"xl/_rels/workbook.xml.rels"_s, relazione("worksheet", "uno.xml"));
    pacchetto.scrivi(u"xl/workbook.xml"_s,
                     "<x:workbook" + spazi
                         + "><x:sheets><x:sheet name='Uno' sheetId='1' rel:id='a'/></x:sheets></x:workbook>");
    pacchetto.scrivi(u"xl/uno.xml"_s,
                     "<x:worksheet" + spazi
                         + "><x:sheetData>\n<x:row r='1'><x:c r='A1' t='str'><x:v>Titolo</x:v></x:c></x:row>\n" + righe
                         + "</x:sheetData><x:rowBreaks count='0'/></x:worksheet>");
    const QString percorso = m_cartella.filePath(u"altrui.xlsx"_s);
    pacchetto.salva(percorso);
    return percorso;
}

QString TestFogliAltrui::rifiuto(const QString &percorso)
try {
    Foglio::leggi(percorso);
    // Contains no file name, so a damaged workbook that is read without complaint fails the tests
    // that look for one.
    return u"letto"_s;
} catch (const Errore &errore) {
    return QString::fromUtf8(errore.what());
}

void TestFogliAltrui::prefissiECodici()
{
    // The two empty rows are skipped. The first cell has no reference and counts as column A, and
    // C4 leaves a null in B. _x000A_ becomes a line break and _x005F_ an underscore; the "_x0041_"
    // that results must not be decoded once more into "A".
    const Foglio foglio =
        Foglio::leggi(libro("<row/><row> </row><row><c t='inlineStr'><is><t>a_x000A_b_x005F_x0041_</t></is></c><c "
                            "r='C4'><v>1.5</v></c></row>"));
    QCOMPARE(foglio.righe, (std::vector<QVariantList>{{u"a\nb_x0041_"_s, QVariant(), 1.5}}));
}

// A formula that looks up a day and finds an empty cell.
void TestFogliAltrui::unaDataCheNonCE()
{
    const QString percorso = m_cartella.filePath(u"cassa.xlsx"_s);
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"Uno"_s, {{u"Nome"_s}, {u"Cessazione"_s, Formato::Data}});
    fogli.riga({u"ROSSI"_s, QDate(2026, 1, 1)});
    fogli.concludi();
    QCOMPARE(Foglio::leggi(percorso).data(0, 1), QDate(2026, 1, 1));
    Pacchetto pacchetto(percorso);
    const QString parte = u"xl/worksheets/sheet1.xml"_s;
    // 46023 is the day number of 1 January 2026. It becomes a formula whose stored result is 0,
    // and in a date column that must read as no date. If the text to replace were not found, the
    // old date would remain and the last comparison would fail.
    pacchetto.scrivi(parte, pacchetto.leggi(parte).replace("<v>46023</v>", "<f>D9</f><v>0</v>"));
    pacchetto.salva(percorso);
    QCOMPARE(Foglio::leggi(percorso).data(0, 1), QDate());
}

void TestFogliAltrui::guasti_data()
{
    QTest::addColumn<QByteArray>("righe");
    QTest::newRow("cella aperta") << "<row><c><v>1</v></c><c><v>2</c></row>"_ba;
    QTest::newRow("riga aperta") << "<row><c><v>1</v></c><row><c><v>2</v></c></row>"_ba;
    QTest::newRow("non una riga") << "<rox><c><v>1</v></c></rox>"_ba;
    QTest::newRow("non un numero") << "<row><c><v>12x4</v></c></row>"_ba;
    // The cell points to shared text 7, but the workbook has no shared texts.
    QTest::newRow("testo che manca") << "<row><c t='s'><v>7</v></c></row>"_ba;
    QTest::newRow("colonna lontana") << "<row><c r='ZZZZZZ2'><v>1</v></c></row>"_ba;
    // XFD is the last column a sheet can have, 16384. A thousand such rows hold a thousand values
    // but would open out to over 16 million cells.
    QTest::newRow("tutte le colonne") << "<row><c r='XFD2'><v>1</v></c></row>"_ba.repeated(1000);
    QTest::newRow("annidato") << QByteArray("<row><c t='inlineStr'><is>" + "<r>"_ba.repeated(200000)
                                            + "</r>"_ba.repeated(200000) + "</is></c></row>");
    // Blanks between rows are valid, and 30 million of them pack into a small file that grows
    // enormously when opened.
    QTest::newRow("gonfiato") << QByteArray(30'000'000, ' ');
}

void TestFogliAltrui::guasti()
{
    QFETCH(QByteArray, righe);
    const QString detto = rifiuto(libro(righe));
    // Exactly once: the name must be there, and must not be added again as the error passes
    // upwards.
    QVERIFY2(detto.count(u"altrui.xlsx"_s) == 1, qPrintable(detto));
}

void TestFogliAltrui::sommaDiControllo()
{
    QFile file(libro("<row><c><v>1234.5</v></c></row>"));
    QVERIFY(file.open(QIODevice::ReadWrite));
    const QByteArray contenuto = file.readAll();
    // The sum stands 16 bytes before the name in a part's header, 30 bytes before it in the archive's index.
    for (const qsizetype posto : {contenuto.indexOf("xl/uno.xml") - 16, contenuto.lastIndexOf("xl/uno.xml") - 30})
        QVERIFY(file.seek(posto) && file.putChar(char(~contenuto[posto])));
    file.close();
    QVERIFY(rifiuto(file.fileName()).contains(u"danneggiato"_s));
}

void TestFogliAltrui::vecchioFormato()
{
    QFile file(m_cartella.filePath(u"vecchio.xls"_s));
    LibreOffice::converti(libro("<row r='2'><c r='A2'><f>40+2</f><v>42</v></c></row>"), file.fileName());
    // The cell holds a formula, and what is read is its result, in the first row under the
    // heading.
    QCOMPARE(Foglio::leggi(file.fileName()).numero(0, 0), 42);
    QVERIFY(file.resize(file.size() / 2));
    QVERIFY2(rifiuto(file.fileName()).contains(u"vecchio.xls"_s), "half a file was read");
}

void TestFogliAltrui::vecchioFormatoSovrascritto()
{
    const QString percorso = m_cartella.filePath(u"lungo.xls"_s);
    // 2000 rows make the file long enough to be damaged at several places inside.
    LibreOffice::converti(libro("<row><c><v>1234.5</v></c></row>"_ba.repeated(2000)), percorso);
    QCOMPARE(Foglio::leggi(percorso).righe.size(), 2000);
    const QByteArray intero = leggiFile(percorso);
    for (const char byte : {'\0', 'x', '\xFF'}) {
        for (const qsizetype posto : {intero.size() / 4, intero.size() / 2, intero.size() * 3 / 4}) {
            // The damage goes into a fresh copy each time, so the nine cases don't add up. 64
            // bytes replace 64, which leaves the file's length as it was.
            scriviFile(percorso, QByteArray(intero).replace(posto, 64, QByteArray(64, byte)));
            QVERIFY2(rifiuto(percorso).contains(u"lungo.xls"_s), QByteArray::number(posto));
        }
    }
}

PROVA(TestFogliAltrui)
#include "test_foreign_workbooks.moc"
