/*
 * Composes reports from short layout texts over a small table and checks what lands on the pages:
 * texts, positions, breaks and number of pages. Most tests build a Prova, whose report() writes
 * the layout to a file and loads it; componi() then runs it on the database and gives a document
 * of marks, which righe() turns back into lines of text. What is set on a Report, such as
 * selections and formula values, stays for its next composition, and some tests compose twice to
 * see the difference. Two tests go on to a PDF file.
 */
#include "platform/database/database.h"
#include "platform/reports/report.h"
#include "support/test_main.h"

class TestReport : public QObject
{
    Q_OBJECT

private slots:
    void gruppiETotali();
    void selezioniEOrdine();
    void pagine();
    void testateETotaliNonRestanoSoli();
    void unImportoNonSiTronca();
    void testoPiuLungoDellaPagina();
    void cioCheStaSottoScende();
    void doveSiVaACapo_data();
    void doveSiVaACapo();
    void colonneSecondoIlContenuto();
    void sottoreport();
    void senzaRighe();
    void immagineTieneLeProporzioni();
    void difettiDelLayout_data();
    void difettiDelLayout();
    void pdf();
};

namespace {

// Each Prova has its own database and folder, so a test can change rows without touching the next
// one.
struct Prova
{
    Prova() : db(u":memory:"_s, Database::CreaSeManca)
    {
        // Amounts are whole cents: 10050 prints as 100,50. The albo 'a' and 'A' differ only in
        // case and must form one group, and Neri has no amount at all.
        db.eseguiTutti(u"CREATE TABLE quote (anno INTEGER, albo TEXT COLLATE NOCASE, nome TEXT, importo INTEGER);"
                       "INSERT INTO quote VALUES (2024, 'a', 'Rossi', 10050), (2023, 'b', 'D''Amico', 2000),"
                       " (2024, 'A', 'Bianchi', 5000), (2023, 'a', 'Verdi', 100), (2024, 'b', 'Neri', NULL)"_s);
    }
    // The file has the same name each time, and the messages in difettiDelLayout quote it. A
    // second call on the same Prova overwrites the layout of the first.
    Report report(const QString &layout) const
    {
        QFile file(cartella.filePath(u"prova.rpt"_s));
        if (!file.open(QIODevice::WriteOnly))
            throw Errore(file.errorString());
        file.write(layout.toUtf8());
        // Closing writes out what is still buffered, so that Report reads the whole layout.
        file.close();
        return Report(file.fileName());
    }
    QStringList stampa(const QString &layout) { return righe(report(layout).componi(db)); }

    // The texts of a page as they are read: those on one line joined by a blank.
    static QStringList righe(const DocumentoStampa &documento, int pagina = 0)
    {
        // Sorted by distance from the top and then from the left, in tenths of a millimetre, so
        // the order in which marks were made doesn't matter. Texts share a line only if their tops
        // agree to the tenth: 20.01 and 20.05 both give 200. Of two texts with the same top and
        // left the later one replaces the earlier.
        std::map<int, QMap<int, QString>> trovate;
        for (const Segno &segno : documento.segni(pagina)) {
            if (segno.tipo == Segno::Testo)
                trovate[int(segno.area.top() * 10)][int(segno.area.left() * 10)] = segno.testo;
        }
        QStringList testi;
        for (const auto &[alto, riga] : trovate)
            testi << QStringList(riga.values()).join(u' ');
        return testi;
    }

    // The folder goes with its Prova, and the layouts, images and PDF files in it go too.
    QTemporaryDir cartella;
    Database db;
};

// Rows come by year, then by albo, and by name only within these groups. RecordNumber alone counts
// through the whole report, and with a field it starts again at each group of that field.
const QString perAnno = u"dati quote\n"
                        "ordine +{quote.nome}\n"
                        "gruppo Anno = {quote.anno}\n"
                        "gruppo Albo = {quote.albo}\n"
                        "testata Anno A\n"
                        "  campo X 0 0 99 5 = 'Anno ' + ToText({quote.anno})\n"
                        "testata Albo B\n"
                        "  campo X 0 0 99 5 = 'Albo ' + {quote.albo}[1]\n"
                        "dettaglio D\n"
                        "  campo N 0 0 9 5 = RecordNumber + '/' + RecordNumber({quote.albo})\n"
                        "  campo X 10 0 50 5 = {quote.nome}\n"
                        "  campo E 60 0 30 5 euro = {quote.importo}\n"
                        "piede Albo C\n"
                        "  campo X 0 0 99 5 euro = Sum({quote.importo}, {quote.albo})\n"
                        "piede report R\n"
                        "  campo X 0 0 50 5 = 'Totale di ' + ToText(Count({quote.nome}), 0)\n"
                        "  campo E 60 0 30 5 euro = Sum({quote.importo})\n"_s;

} // namespace

void TestReport::gruppiETotali()
{
    Prova prova;
    // Albo a of 2024 has 5000 + 10050 cents, hence 150,50, and its heading shows the "A" of
    // Bianchi, its first row. Neri's missing amount prints nothing but adds up to 0,00. The whole
    // is 100 + 2000 + 15050 = 17150 cents, or 171,50.
    QCOMPARE(
        prova.stampa(perAnno),
        (QStringList{u"Anno 2023"_s, u"Albo a"_s, u"1/1 Verdi 1,00"_s, u"1,00"_s, u"Albo b"_s, u"2/1 D'Amico 20,00"_s,
                     u"20,00"_s, u"Anno 2024"_s, u"Albo A"_s, u"3/1 Bianchi 50,00"_s, u"4/2 Rossi 100,50"_s,
                     u"150,50"_s, u"Albo b"_s, u"5/1 Neri"_s, u"0,00"_s, u"Totale di 5 171,50"_s}));
}

void TestReport::selezioniEOrdine()
{
    Prova prova;
    // Neri is left out because NULL > 0 is not true, which leaves four rows.
    Report report = prova.report(u"dati quote\nselezione {quote.importo} > 0\ngruppo Albo = {quote.albo}\n"
                                 "formula Titolo = 'a'\n"
                                 "dettaglio D\n  campo X 0 0 90 5 = {quote.nome} + {@Titolo}\n"
                                 "piede report R\n  campo X 0 0 90 5 = Count({quote.nome})\n"_s);
    // The order given here works inside the groups: albo a runs backwards from Verdi to Bianchi,
    // and D'Amico of albo b still comes last.
    report.ordina({u"-{quote.nome}"_s});
    // Replaces the layout's 'a'. The blank in front and both kinds of quotes must come out as they
    // are.
    report.imposta(u"Titolo"_s, u" \"d'A\""_s);
    QCOMPARE(Prova::righe(report.componi(prova.db)),
             (QStringList{u"Verdi \"d'A\""_s, u"Rossi \"d'A\""_s, u"Bianchi \"d'A\""_s, u"D'Amico \"d'A\""_s, u"4"_s}));

    // Added to the layout's own selection, not put in its place. Neri is of 2024 but still has no
    // amount, so albo b is left with D'Amico at most and fails the group condition below. Without
    // the first selection it would have two rows and be printed.
    report.seleziona({u"{quote.nome} = ? or {quote.anno} = ?"_s, {u"D'AMICO"_s, 2024}});
    report.selezionaGruppi({u"Count({quote.albo}, {quote.albo}) > 1"_s});
    QCOMPARE(Prova::righe(report.componi(prova.db)),
             (QStringList{u"Rossi \"d'A\""_s, u"Bianchi \"d'A\""_s, u"2"_s})); // totals of what is printed
    // Formula names count with their case: the layout has "Titolo", so "titolo" is refused.
    QVERIFY_THROWS_EXCEPTION(Errore, report.imposta(u"titolo"_s, 1));
}

void TestReport::pagine()
{
    Prova prova;
    // i / 150 is a division of whole numbers: rows 1 to 149 get albo 0 and rows 150 to 200 get
    // albo 1. The year 2025 keeps them apart from the five rows of Prova.
    prova.db.esegui(u"INSERT INTO quote WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 200)"
                    " SELECT 2025, i / 150, 'Nome' || i, i FROM n"_s);
    Report report = prova.report(u"pagina 100x100 margini 5 5 5 5\ndati quote\nordine +{quote.importo}\n"
                                 "selezione {quote.anno} = 2025\ngruppo G = {quote.albo}\n"
                                 "testata pagina P\n  testo T 0 0 50 5 = Elenco\n"
                                 "testata G H ripeti\n  campo X 0 0 50 5 = 'Albo ' + {quote.albo}\n"
                                 "dettaglio D altezza 6\n  campo X 0 0 50 5 = {quote.nome}\n"
                                 "piede pagina F\n  campo X 0 0 50 5 = PageNumber + ' di ' + TotalPageCount\n"_s);
    const DocumentoStampa documento = report.componi(prova.db);
    // 90 mm less heading, group heading and footer: 12 rows a page; the second group begins among them.
    QCOMPARE(documento.pagine(), 17);
    // Counted across all pages, so a row that is lost, repeated or out of place at a page break
    // shows up at once.
    int nomi = 0;
    for (int pagina = 0; pagina < documento.pagine(); ++pagina) {
        const QStringList righe = Prova::righe(documento, pagina);
        QCOMPARE(righe.first(), u"Elenco"_s);
        // "ripeti" puts the group's heading on the pages where the group goes on, right under the
        // page heading.
        QVERIFY2(righe[1].startsWith(u"Albo "_s), qPrintable(righe[1]));
        QVERIFY(righe.last().startsWith(QString::number(pagina + 1) + u" di "_s));
        for (const QString &riga : righe) {
            if (riga.startsWith(u"Nome"_s))
                QCOMPARE(riga, u"Nome"_s + QString::number(++nomi));
        }
    }
    QCOMPARE(nomi, 200);
}

// Wherever the page ends, and however much a row grows.
void TestReport::testateETotaliNonRestanoSoli()
{
    Prova prova;
    // Rossi, D'Amico and Bianchi grow to three lines, while Verdi and Neri keep one.
    prova.db.esegui(u"UPDATE quote SET nome = nome || char(10) || 'a' || char(10) || 'b' WHERE importo >= 2000"_s);
    // Moving the page's end down a millimetre at a time, from 50 to 99, makes it fall at many
    // different points among headings, rows and totals.
    for (int altezza = 50; altezza < 100; ++altezza) {
        const QString layout = u"pagina 100x%1 margini 5 5 5 5\ndati quote\nordine +{quote.nome}\n"
                               "gruppo G = {quote.anno}\ntestata G H\n  testo X 0 0 50 5 = Anno\n"
                               "dettaglio D\n  campo X 0 0 50 5 cresce = {quote.nome}\n"
                               "piede G F\n  testo X 0 0 50 5 = Totale\n"
                               "piede report R\n  testo X 0 0 50 5 = Totale generale\n"_s.arg(altezza);
        const DocumentoStampa documento = prova.report(layout).componi(prova.db);
        for (int pagina = 0; pagina < documento.pagine(); ++pagina) {
            const QStringList righe = Prova::righe(documento, pagina);
            // No page heading or footer is in this layout, so the first and last lines belong to
            // the groups, the rows or the totals. "Totale" also matches the beginning of "Totale
            // generale".
            QVERIFY2(righe.last() != u"Anno" && !righe.first().startsWith(u"Totale"), qPrintable(righe.join(u'|')));
        }
    }
}

void TestReport::unImportoNonSiTronca()
{
    Prova prova;
    // Without "dati" the detail is printed once. Both fields are 9 mm wide and too narrow: the
    // text is shortened with an ellipsis, but the amount must stay whole, as a shortened figure
    // could be taken for another amount.
    QCOMPARE(prova.stampa(u"dettaglio D\n  campo N 0 0 9 5 = 'Bianchini'\n  campo I 30 0 9 5 euro = 123456789\n"_s),
             QStringList{u"Bia… 1.234.567,89"_s});
}

void TestReport::testoPiuLungoDellaPagina()
{
    Prova prova;
    QStringList righe;
    for (int i = 1; i <= 60; ++i)
        righe << u"riga "_s + QString::number(i);
    // The new name begins with "riga" and is expected between Neri and Verdi, so the order
    // disregards case. By character code a small r would come after a capital V.
    prova.db.esegui(u"UPDATE quote SET nome = ? WHERE nome = 'Rossi'"_s, righe.join(u"\r\n"_s));
    Report report = prova.report(u"pagina 100x100 margini 5 5 5 5\ndati quote\nordine +{quote.nome}\n"
                                 "dettaglio D\n  campo X 0 0 50 5 cresce = {quote.nome}\n"_s);
    const DocumentoStampa documento = report.componi(prova.db);
    QStringList tutte;
    for (int pagina = 0; pagina < documento.pagine(); ++pagina) {
        tutte << Prova::righe(documento, pagina);
        // The page is 100 mm high with a margin of 5, so nothing may reach below 95. The tenth
        // more is for rounding.
        for (const Segno &segno : documento.segni(pagina))
            QVERIFY2(segno.area.bottom() <= 95.1, qPrintable(segno.testo));
    }
    // Every line appears once and in order, also where the long name passes from one page to the
    // next.
    QCOMPARE(tutte, QStringList({u"Bianchi"_s, u"D'Amico"_s, u"Neri"_s}) + righe + QStringList{u"Verdi"_s});
}

void TestReport::cioCheStaSottoScende()
{
    Prova prova;
    // Corto may not grow and is cut. Lungo has the same text but grows, which must push down
    // Sotto, placed under it, and lengthen the line Lato beside it by the same amount.
    Report report = prova.report(u"carattere \"Liberation Sans\" 10\n"
                                 "dettaglio D altezza 12\n"
                                 "  testo Corto 0 0 30 5 = un testo che non ci sta tutto in una riga\n"
                                 "  testo Lungo 40 0 30 5 cresce = un testo che non ci sta tutto in una riga\n"
                                 "  testo Sotto 40 6 30 5 = sotto\n"
                                 "  linea Lato 39 0 0 12 cresce\n"_s);
    const DocumentoStampa documento = report.componi(prova.db);
    const auto &segni = documento.segni(0);
    const auto trova = [&](const QString &inizio) {
        return std::ranges::find_if(segni, [&](const Segno &segno) { return segno.testo.startsWith(inizio); });
    };
    QVERIFY2(segni[0].testo.endsWith(u'…'), qPrintable(segni[0].testo));
    // Sotto would stand at 16 mm, its own 6 under a margin of 10. What goes beyond that is the
    // growth: a top of 20, for example, would mean 4.
    const double cresciuto = trova(u"sotto"_s)->area.top() - 10 - 6;
    QVERIFY2(cresciuto > 3, qPrintable(QString::number(cresciuto)));
    const auto lato = std::ranges::find(segni, Segno::Linea, &Segno::tipo);
    QVERIFY(std::abs(lato->area.height() - 12 - cresciuto) < 0.01);
}

void TestReport::doveSiVaACapo_data()
{
    QTest::addColumn<QString>("testo");
    QTest::addColumn<QStringList>("righe");
    // "via Po, IMOLA" would fit on one line, as the row with the other brackets shows. The break
    // comes earlier so that the province stays with its town.
    QTest::newRow("the province") << u"via Po, IMOLA (BO)"_s << QStringList{u"via Po,"_s, u"IMOLA (BO)"_s};
    QTest::newRow("the postcode") << u"via Po, 40026 IMOLA"_s << QStringList{u"via Po,"_s, u"40026 IMOLA"_s};
    QTest::newRow("the section") << u"A 120270, B 15270"_s << QStringList{u"A 120270,"_s, u"B 15270"_s};
    // The number goes down with the dash, so that no line begins with the dash.
    QTest::newRow("a dash") << u"via Roveretana 5 - Tel."_s << QStringList{u"via Roveretana"_s, u"5 - Tel."_s};
    QTest::newRow("no other brackets") << u"via Po, IMOLA (in Emilia)"_s
                                       << QStringList{u"via Po, IMOLA"_s, u"(in Emilia)"_s};
    // "trentatré" goes down too, so that the short last word doesn't stand alone.
    QTest::newRow("a short word") << u"uno due trentatré a"_s << QStringList{u"uno due"_s, u"trentatré a"_s};
    QTest::newRow("two words") << u"trentadue quattordici"_s << QStringList{u"trentadue"_s, u"quattordici"_s};
    // A line break in the text itself is kept, even if a single letter is then alone on its line.
    QTest::newRow("its own line") << u"uno due tre\na"_s << QStringList{u"uno due tre"_s, u"a"_s};
    // The last two words don't fit on one line together, so the last one goes down by itself.
    QTest::newRow("no room") << u"a b quattordici quindicesimo"_s
                             << QStringList{u"a b quattordici"_s, u"quindicesimo"_s};
}

void TestReport::doveSiVaACapo()
{
    QFETCH(QString, testo);
    StileStampa stile;
    // The expected breaks hold for this font and size and for the width of 27 below. Changing one
    // of them means working out the rows again.
    stile.impostaCarattere(u"Liberation Sans"_s, 10, false, false);
    QTEST(stile.righe(testo, 27, INT_MAX), "righe");
}

void TestReport::colonneSecondoIlContenuto()
{
    Prova prova;
    prova.db.esegui(u"UPDATE quote SET nome = 'un nome lungo, che chiede più della sua parte di tutta la riga'"_s);
    Report report =
        prova.report(u"formula Terzo = ''\ndati quote\n"
                     "testata pagina P\n  testo A 0 0 50 5 adatta = A\n  campo N 53 0 50 5 adatta = 'Nome'\n"
                     "dettaglio D\n  campo A 0 0 50 5 adatta = {quote.albo}\n"
                     "  campo N 53 0 50 5 adatta = {quote.nome}\n"
                     "  campo T 106 0 50 5 adatta = {@Terzo}\n"_s);
    // Left edges of the first four marks, less the margin of 10: two from the page heading and two
    // from the first row. Terzo is empty at first and adds no mark, otherwise it would be counted
    // here.
    const auto aree = [&] {
        QList<double> aree;
        const DocumentoStampa documento = report.componi(prova.db);
        for (const Segno &segno : documento.segni(0)) {
            if (aree.size() < 4)
                aree << qRound(segno.area.left() - 10);
        }
        return aree;
    };
    const double nome = aree().at(1);
    // The layout puts the name at 53 mm, but the albo is one letter wide, so the name moves left
    // to just after it.
    QVERIFY2(nome > 3 && nome < 20, qPrintable(QString::number(nome)));
    QCOMPARE(aree(), (QList<double>{0, nome, 0, nome})); // headings as their columns; one that is empty takes no room
    QVERIFY(!Prova::righe(report.componi(prova.db)).at(1).contains(u'…'));
    report.imposta(u"Terzo"_s, u"e un testo altrettanto lungo, con cui il nome deve dividere quello che resta"_s);
    // Now the third column has a text of its own, the two long ones share the width and the name
    // is cut.
    QVERIFY(Prova::righe(report.componi(prova.db)).at(1).contains(u'…'));
    report.seleziona({u"{quote.anno} = 1"_s});
    // Without rows there is nothing to measure, and the report must still give its one page.
    QCOMPARE(report.componi(prova.db).pagine(), 1);
}

// A sub-report knows the values of the report's formulas of the same names, and leaves no trace without rows.
void TestReport::sottoreport()
{
    Prova prova;
    // The main report lists 2000, 2023 and 2024. Its formula Anno takes the place of the
    // sub-report's "Anno = 0" at each row, so the sub-report selects the quotes of that year. The
    // year 2000 has none, and not even the heading "Quote" may be printed for it.
    Report report =
        prova.report(u"dati (SELECT DISTINCT anno FROM quote UNION SELECT 2000) AS anni\n"
                     "ordine +{anni.anno}\nformula Anno = {anni.anno}\n"
                     "dettaglio D\n  campo X 0 0 50 5 = {anni.anno}\n"
                     "  sottoreport S 10 5 90 5 = quote\n"
                     "report quote\n"
                     "formula Anno = 0\ndati quote\nselezione {quote.anno} = {@Anno}\nordine +{quote.nome}\n"
                     "testata report T\n  testo X 0 0 50 5 = Quote\n"
                     "dettaglio D\n  campo N 0 0 9 5 = RecordNumber\n  campo X 10 0 50 5 = {quote.nome}\n"_s);
    QStringList eventi;
    report.quandoStampa = [&eventi](SezioneInStampa &sezione) {
        // Both reports have a section D, so the section's name alone would not tell them apart.
        if (sezione.nome == u"D" && sezione.sottoreport == u"quote")
            eventi << sezione.valore(u"N"_s).toString() + sezione.valore(u"X"_s).toString();
        // None of the sections has an object Y, so asking for its value must throw.
        QVERIFY_THROWS_EXCEPTION(Errore, sezione.valore(u"Y"_s));
    };
    // RecordNumber starts again from 1 each time the sub-report is printed.
    QCOMPARE(Prova::righe(report.componi(prova.db)),
             (QStringList{u"2000"_s, u"2023"_s, u"Quote"_s, u"1 D'Amico"_s, u"2 Verdi"_s, u"2024"_s, u"Quote"_s,
                          u"1 Bianchi"_s, u"2 Neri"_s, u"3 Rossi"_s}));
    QCOMPARE(eventi, (QStringList{u"1D'Amico"_s, u"2Verdi"_s, u"1Bianchi"_s, u"2Neri"_s, u"3Rossi"_s}));
}

void TestReport::senzaRighe()
{
    Prova prova;
    // Headings of groups, rows and group totals disappear with the rows, but the page heading and
    // the report's total remain. There {quote.nome} counts as an empty text, which leaves "Elenco"
    // alone.
    Report report = prova.report(perAnno
                                 + u"testata pagina P\n  campo T 0 0 50 5 = {@Titolo} + {quote.nome}\n"
                                   "formula Titolo = 'Elenco'\n"_s);
    report.seleziona({u"{quote.anno} = 1"_s});
    QCOMPARE(Prova::righe(report.componi(prova.db)), (QStringList{u"Elenco"_s, u"Totale di 0 0,00"_s}));
}

void TestReport::immagineTieneLeProporzioni()
{
    Prova prova;
    QString foto = prova.cartella.filePath(u"foto.jpg"_s);
    QImage immagine(4000, 2000, QImage::Format_RGB32);
    immagine.fill(Qt::red);
    QVERIFY(immagine.save(foto));
    Report report = prova.report(u"dettaglio D\n  immagine Foto 0 0 15 20\n"_s);
    // An image object that was given no file leaves no mark.
    QVERIFY(report.componi(prova.db).segni(0).empty());
    // foto is captured by reference: giving it another path further down changes the picture of
    // the next composition.
    report.quandoStampa = [&](SezioneInStampa &sezione) { sezione.impostaImmagine(u"Foto"_s, foto); };
    const DocumentoStampa documento = report.componi(prova.db);
    // The image is twice as wide as it is high. It keeps the layout's height of 20 and becomes 40
    // wide, beyond the 15 of the layout, starting at the margins of 10.
    QCOMPARE(documento.segni(0).front().area, QRectF(10, 10, 40, 20));
    const QString pdf = prova.cartella.filePath(u"foto.pdf"_s);
    documento.salvaPdf(pdf);
    QVERIFY2(QFileInfo(pdf).size() < 50'000, "a list of members' photos would take gigabytes");
    foto = prova.cartella.filePath(u"logo.png"_s);
    // An image of one bit per pixel must keep its full width of 4000 pixels in the PDF, unlike the
    // photo, which has to stay small.
    QVERIFY(immagine.convertToFormat(QImage::Format_Mono).save(foto));
    report.componi(prova.db).salvaPdf(pdf);
    QVERIFY2(leggiFile(pdf).contains("/Width 4000"), "a logo in black and white would lose its thin lines");
}

void TestReport::difettiDelLayout_data()
{
    QTest::addColumn<QString>("layout");
    QTest::addColumn<QString>("atteso");
    const auto caso = [](const QString &layout, const QString &atteso) {
        QTest::newRow(qPrintable(layout)) << layout << atteso;
    };
    caso(u"dati quote\ndetaglio D"_s, u"prova.rpt, riga 2: \"detaglio\" non è un comando"_s);
    // Blank lines count too, so the fault is on the third line. The object has a left, a top and a
    // width, and the fourth measure is missing.
    caso(u"dettaglio D\n\n  campo X 0 0 10"_s, u"prova.rpt, riga 3: manca altezza"_s);
    caso(u"dettaglio D\n  campo X 0 O 10 5 = 1"_s, u"prova.rpt, riga 2: \"O\" non è un numero (posizione dall'alto)"_s);
    caso(u"dettaglio D\n  campo X 0 0 10 5 grasseto = 1"_s,
         u"prova.rpt, riga 2: \"grasseto\" non si può dire di un oggetto"_s);
    caso(u"testata Anno A"_s, u"prova.rpt, riga 1: il gruppo \"Anno\" non esiste"_s);
    caso(u"dettaglio D\n  sottoreport S 0 0 9 9 = altro"_s,
         u"prova.rpt, riga 2: il sottoreport \"altro\" non c'è in questo file"_s);
    caso(u"dettaglio D\n  immagine I 0 0 9 9 = logo.png"_s, u"prova.rpt, riga 2: l'immagine logo.png non esiste"_s);
    // These only the database knows.
    caso(u"dati quote\ndettaglio D\n  campo X 0 0 10 5 = {quote.nome} + \\\n {quote.nomme}"_s,
         u"prova.rpt, riga 3: la colonna quote.nomme non esiste"_s);
    caso(u"dati quotte\ndettaglio D\n  campo X 0 0 10 5 = 1"_s, u"prova.rpt, riga 1: la tabella quotte non esiste"_s);
    caso(u"dati quote\ndettaglio D\n  campo X 0 0 10 5 = {quote.nome} +"_s,
         u"prova.rpt, riga 3: atteso un valore alla fine della formula"_s);
}

void TestReport::difettiDelLayout()
{
    QFETCH(QString, layout);
    QFETCH(QString, atteso);
    Prova prova;
    try {
        // Loading and composing both happen in here, so a fault may come out at either step.
        prova.stampa(layout);
        QFAIL("Nessun errore");
    } catch (const Errore &errore) {
        QCOMPARE(QString::fromUtf8(errore.what()), atteso);
    }
}

void TestReport::pdf()
{
    Prova prova;
    const QString file = prova.cartella.filePath(u"quote.pdf"_s);
    prova.report(perAnno).componi(prova.db).salvaPdf(file);
    QProcess lettore;
    // With -layout the fields of a row stay on one line, and the final "-" sends the text to
    // standard output.
    lettore.start(u"pdftotext"_s, {u"-layout"_s, file, u"-"_s});
    QVERIFY(lettore.waitForFinished());
    const QString testo = QString::fromUtf8(lettore.readAllStandardOutput());
    // Rossi is the fourth row of the report and the second of its albo. The gaps may be of any
    // width, but the amount must end the line.
    QVERIFY2(testo.contains(QRegularExpression(u"4/2 +Rossi +100,50\\n"_s)), qPrintable(testo));
}

PROVA(TestReport)
#include "test_reports.moc"
