/*
 * Stamps, annotates, joins and creates PDFs, then judges the results from outside: by the text
 * that can be extracted and by where ink lies once pdftoppm has drawn the page. Most inputs come
 * from the sample helpers or from qpdf; conPagineAnnidate and conPostoVuoto write theirs by hand,
 * to reach shapes of page tree and object table that a normal writer would not produce. What
 * cannot be changed without harm must be refused with NonModificabile and a reason.
 */
#include "platform/pdf/pdf_stamp.h"
#include "platform/pdf/picture_pdf.h"
#include "support/sample_pdf.h"
#include "support/test_main.h"

using namespace Pdf;

namespace {

// Where there is ink on the first page as a reader shows it, in parts of its width and height.
QRectF inchiostro(const QByteArray &pdf)
{
    const QImage pagina =
        QImage::fromData(Programma{u"pdftoppm"_s, {u"-gray"_s, u"-r"_s, u"50"_s, u"-"_s}, pdf}.leggi());
    QRect segnato;
    for (int y = 0; y < pagina.height(); ++y) {
        for (int x = 0; x < pagina.width(); ++x) {
            // The threshold leaves out the paper and the palest edges of smoothed letters.
            if (qGray(pagina.pixel(x, y)) < 230)
                segnato |= QRect(x, y, 1, 1);
        }
    }
    return QTransform::fromScale(1.0 / pagina.width(), 1.0 / pagina.height()).mapRect(QRectF(segnato));
}

// "inizio", "centro" or "fine" of the page.
QString zona(double da, double a)
{
    // A mark is centred when both margins are equal: from 0.3 to 0.7 the sum is 1. This comes
    // first, so a mark that spans nearly the whole width counts as centred too.
    if (std::abs(da + a - 1) < 0.02)
        return u"centro"_s;
    // The lower bound matters: a mark that touches the very edge may be cut off, and is reported
    // by its numbers instead.
    if (da > 0 && da < 0.05)
        return u"inizio"_s;
    return a > 0.95 && a < 1 ? u"fine"_s : u"%1-%2"_s.arg(da).arg(a);
}

// One page, below so many levels of the page tree.
QByteArray conPagineAnnidate(int livelli, const QByteArray &riquadri = "/MediaBox [0 0 595 842]")
{
    QByteArray pdf = "%PDF-1.4\n";
    QByteArray posti = "0000000000 65535 f \n";
    // The offset is taken before the object is appended, so it points at its beginning: the first
    // one follows the 9 bytes of the header and is listed as 0000000009. Objects are numbered in
    // the order of the calls, on which the references below depend.
    auto aggiungi = [&, numero = 0](const QByteArray &oggetto) mutable {
        posti += QByteArray::number(pdf.size()).rightJustified(10, '0') + " 00000 n \n";
        pdf += QByteArray::number(++numero) + " 0 obj << " + oggetto + " >> endobj\n";
    };
    aggiungi("/Type /Catalog /Pages 2 0 R");
    // With 20 levels, objects 2 to 21 are the nodes, each pointing to the next, and 22 is the
    // page; with the catalog and the free entry the table has 23 places.
    for (int nodo = 2; nodo < livelli + 2; ++nodo) {
        aggiungi("/Type /Pages /Count 1 /Kids [" + QByteArray::number(nodo + 1) + " 0 R]"
                 + (nodo > 2 ? " /Parent " + QByteArray::number(nodo - 1) + " 0 R" : QByteArray()));
    }
    // The caller's text goes into the page's dictionary unchecked, so it can add other entries or
    // even close the object and open another.
    aggiungi("/Type /Page " + riquadri + " /Parent " + QByteArray::number(livelli + 1) + " 0 R");
    const QByteArray quanti = QByteArray::number(livelli + 3);
    return pdf + "xref\n0 " + quanti + '\n' + posti + "trailer << /Size " + quanti + " /Root 1 0 R >>\nstartxref\n"
           + QByteArray::number(pdf.size()) + "\n%%EOF\n";
}

// The table of objects has a fourth place, which holds nothing.
QByteArray conPostoVuoto(const QByteArray &riquadri = "/MediaBox [0 0 595 842]")
{
    // One level gives objects 1 to 3. The added entry says that object 4 is in use at offset 0,
    // where there is none. It goes in after the start of the table, so startxref still holds.
    return conPagineAnnidate(1, riquadri)
        .replace("xref\n0 4\n", "xref\n0 5\n")
        .replace("trailer << /Size 4", "0000000000 00000 n \ntrailer << /Size 5");
}

} // namespace

class TestPdf : public QObject
{
    Q_OBJECT

private slots:
    void everyPageGetsTheStampAndKeepsItsText()
    {
        // Brackets and the backslash have a meaning inside PDF strings, and à and € lie outside
        // ASCII.
        const QString testo = u"Università (città) \\ 12 €"_s;
        const QStringList pagine = testoDelPdf(timbra(pdfDiProva({u"Prima"_s, u"Seconda"_s}), {testo})).split(u'\f');
        QCOMPARE(pagine.value(0).simplified(), u"Prima "_s + testo);
        QCOMPARE(pagine.value(1).simplified(), u"Seconda "_s + testo);
    }

    void positionsHoldOnRotatedPages()
    {
        // The order is that of the values of Posizione, since the index is cast to it below. Each
        // entry gives the place across, the place down, and whether the text lies flat or stands
        // upright.
        const QStringList attese{u"centro centro steso"_s, u"inizio inizio steso"_s, u"centro inizio steso"_s,
                                 u"fine centro ritto"_s,   u"fine fine ritto"_s,     u"centro fine steso"_s,
                                 u"inizio fine steso"_s,   u"inizio centro ritto"_s, u"inizio inizio ritto"_s};
        for (const int gradi : {0, 90, 180, 270}) {
            // The page is drawn as a reader would turn it, so one list of expected places serves
            // all four rotations.
            const QByteArray bianco = conQpdf(pdfDiProva({{}}), {u"--rotate=%1"_s.arg(gradi)});
            QStringList trovate;
            for (int posizione = 0; posizione < attese.size(); ++posizione) {
                const QRectF r =
                    inchiostro(timbra(bianco, {u"Cod.IPA: ord_bo - Prot.N. 0000042"_s, Posizione(posizione)}));
                trovate << zona(r.left(), r.right()) + u' ' + zona(r.top(), r.bottom())
                               + (r.width() > r.height() ? u" steso"_s : u" ritto"_s);
            }
            QCOMPARE(trovate, attese);

            const QRectF nota =
                inchiostro(annota(bianco, {u"Protocollo"_s, u"Prot.N. 0000042 del 16/03/2026"_s, 0.5, 0.5}));
            QCOMPARE(zona(nota.left(), nota.right()) + zona(nota.top(), nota.bottom()), u"inizioinizio"_s);
            QVERIFY(nota.width() > 2 * nota.height());
        }
    }

    void whatIsShownEndsWithTheSheet()
    {
        // The two boxes overlap in [100 50 350 450], and just that part is visible. A stamp placed
        // by the CropBox alone would start to the left of the sheet.
        const QByteArray pdf = conPagineAnnidate(1, "/MediaBox [100 50 400 450] /CropBox [0 0 350 842]");
        const QRectF r = inchiostro(timbra(pdf, {u"Prot.N. 42"_s}));
        QCOMPARE(zona(r.left(), r.right()) + zona(r.top(), r.bottom()), u"inizioinizio"_s);
    }

    void aLongLineStaysOnThePage()
    {
        const QByteArray pdf =
            timbra(pdfDiProva({{}}), {u"Inizio"_s + QString(150, u'W') + QString(100, u' ') + u"Fine"_s});
        // Both checks are needed: the end of the line must still be there, and the ink must stop
        // before the right edge.
        QVERIFY(testoDelPdf(pdf).contains(u"Fine"));
        QVERIFY(inchiostro(pdf).right() < 0.99);
    }

    void overwritingTakesTheEarlierMarkAway()
    {
        const QByteArray primo = timbra(pdfDiProva(), {u"Vecchio"_s});
        QCOMPARE(testoDelPdf(timbra(primo, {u"Nuovo"_s, Posizione::FondoSx})).simplified(),
                 u"Gentile collega Vecchio Nuovo"_s);
        QCOMPARE(testoDelPdf(timbra(primo, {.testo = u"Nuovo"_s, .sovrascrivi = true})).simplified(),
                 u"Gentile collega Nuovo"_s);

        // Unlike a stamp, an annotation with the same title replaces the earlier one without being
        // told to.
        const QByteArray annotato =
            annota(annota(pdfDiProva(), {u"Protocollo"_s, u"Vecchia"_s}), {u"Protocollo"_s, u"Città\r\nNuova"_s});
        QCOMPARE(testoDelPdf(annotato).simplified(), u"Gentile collega Città Nuova"_s);
    }

    // A fingerprint was taken of the first one.
    void theSameStampAgainGivesTheSameBytes()
    {
        const auto segna = [](const QByteArray &file) {
            return annota(timbra(file, {.testo = u"Prot.N. 42"_s, .sovrascrivi = true}), {u"Protocollo"_s, u"42"_s});
        };
        const QByteArray pdf = pdfDiProva({u"Prima"_s, u"Seconda"_s});
        std::map<QString, QByteArray> segnati;
        // The same pages in different file layouts; the last one uses the first page twice.
        for (const QString &forma : {u"--object-streams=preserve"_s, u"--object-streams=generate"_s, u"--linearize"_s,
                                     u"--pages . 1-2 . 1 --"_s})
            segnati[forma] = segna(conQpdf(pdf, forma.split(u' ')));
        segnati[u"a stamp of Acrobat's"_s] =
            segna(conPagineAnnidate(1, "/MediaBox [0 0 595 842] /Annots [<< /Name /#23lfchQh >>]"));
        QTest::qSleep(1100); // a file's identifier could be that second's
        // Each file has been marked once already, so marking it again must change nothing.
        for (const auto &[forma, segnato] : segnati)
            QVERIFY2(segna(segnato) == segnato, qPrintable(forma));
    }

    void pagesBelowSeveralLevelsAreStamped()
    {
        QCOMPARE(testoDelPdf(timbra(conPagineAnnidate(20), {u"Timbro"_s})).simplified(), u"Timbro"_s);
    }

    void anEmptyPlaceInTheTableOfObjectsIsNoDamage()
    {
        QCOMPARE(testoDelPdf(timbra(conPostoVuoto(), {u"Timbro"_s})).simplified(), u"Timbro"_s);
    }

    void whatWouldBeSpoiltIsRefused_data()
    {
        QTest::addColumn<QByteArray>("pdf");
        QTest::addColumn<QString>("motivo");
        const QByteArray sano = pdfDiProva();
        // The first password opens the file, the second belongs to its owner. With an empty first
        // one the file opens for anybody, yet its restrictions still make it one to refuse.
        const auto cifrato = [&](const QString &password) {
            return conQpdf(sano, {u"--encrypt"_s, password, u"padrone"_s, u"256"_s, u"--"_s});
        };
        QTest::newRow("empty") << QByteArray() << u"danneggiato"_s;
        QTest::newRow("no PDF") << QByteArray("Gentile collega") << u"danneggiato"_s;
        QTest::newRow("cut short") << sano.left(sano.size() - 300) << u"danneggiato"_s;
        // Twenty levels are stamped in pagesBelowSeveralLevelsAreStamped; this depth must end in
        // an orderly refusal.
        QTest::newRow("pages nested deeply") << conPagineAnnidate(40'000) << u"danneggiato"_s;
        // The text closes the page and opens an object 4, which the table lists at offset 0. Here
        // something real would be lost, unlike in anEmptyPlaceInTheTableOfObjectsIsNoDamage.
        QTest::newRow("an object without its place")
            << conPostoVuoto("/MediaBox [0 0 595 842] >> endobj\n4 0 obj <<") << u"danneggiato"_s;
        QTest::newRow("password") << cifrato(u"segreta"_s) << u"password"_s;
        QTest::newRow("restricted") << cifrato(u""_s) << u"password"_s;
        QTest::newRow("signed") << pdfConCampo("/FT /Sig /V << >>") << u"firma"_s;
    }
    void whatWouldBeSpoiltIsRefused()
    {
        QFETCH(QByteArray, pdf);
        QFETCH(QString, motivo);
        try {
            timbra(pdf, {u"Timbro"_s});
            QFAIL("stamped");
        } catch (const NonModificabile &errore) {
            QVERIFY2(QString::fromUtf8(errore.what()).contains(motivo), errore.what());
        }
    }

    void whatAFormSaysIsPrinted()
    {
        const QByteArray modulo = pdfConCampo("/FT /Tx /T (nome) /V (Rossi) /DA (/Helv 12 Tf) /Rect [90 90 300 110]");
        QCOMPARE(testoDelPdf(accoda(pdfDiProva(), daStampare(modulo))).simplified(),
                 u"Gentile collega Gentile collega Rossi"_s);
    }

    void picturesBecomePagesOfTheirOwnSize()
    {
        DaImmagini pdf;
        for (const QSize punti : {QSize(200, 400), QSize(400, 100)}) {
            QImage immagine(punti, QImage::Format_RGB888);
            immagine.fill(Qt::black);
            // 200 dots at 100 to the inch are 2 inches, or 144 points, and 400 dots are 288.
            immagine.setDotsPerMeterX(3937); // 100 to the inch
            immagine.setDotsPerMeterY(3937);
            pdf.aggiungi(immagine);
        }
        const QByteArray fatto = pdf.concludi();
        // Runs of spaces are collapsed, so the search does not depend on how pdfinfo pads its
        // columns.
        const QByteArray misure = Programma{u"pdfinfo"_s, {u"-l"_s, u"9"_s, u"-"_s}, fatto}.leggi().simplified();
        QVERIFY2(misure.contains("1 size: 144 x 288") && misure.contains("2 size: 288 x 72"), misure.constData());
        QVERIFY(inchiostro(fatto).width() > 0.98 && inchiostro(fatto).height() > 0.98);
        // Without pictures there is no file at all, rather than one without pages.
        QVERIFY(DaImmagini().concludi().isEmpty());
    }
};

PROVA(TestPdf)
#include "test_pdf.moc"
