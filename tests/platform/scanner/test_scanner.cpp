/*
 * Drives Scanner on two test devices: the search for devices, the sheet feeder, the glass and a
 * device that doesn't exist. Pages are fetched one at a time until pagina() gives none.
 */
#include "platform/scanner/scanner.h"
#include "platform/values/error.h"
#include "support/test_main.h"

class TestScanner : public QObject
{
    Q_OBJECT

private slots:
    void theSearchIsMadeOnceUnlessAScannerIsGone()
    {
        Scanner::dimentica();
        // Waits for the search to finish by itself, before anything asks for the list.
        QTRY_VERIFY(Scanner::giaCercati());
        const QString nome = Scanner::dispositivi().front().nome;
        QVERIFY_THROWS_EXCEPTION(Errore, Scanner(u"staccato:0"_s, {}));
        QCOMPARE(Scanner::dispositivi().front().nome, nome);
        QVERIFY(Scanner::giaCercati());
    }

    void theFeederGivesSheetsUntilItIsEmpty()
    {
        QCOMPARE(Scanner::dispositivi().size(), 2);
        Scanner scanner(Scanner::dispositivi().front().nome, {.alimentatore = true, .risoluzione = 100});
        QVERIFY(scanner.usaAlimentatore());
        int pagine = 0;
        while (const auto pagina = scanner.pagina()) {
            // 200 mm at 100 dots per inch are 200 / 25.4 * 100 = 787 dots, and 100 / 0.0254 = 3937
            // per metre.
            QCOMPARE(pagina->size(), QSize(787, 787)); // all its 200 millimetres, not the corner it starts with
            QCOMPARE(pagina->dotsPerMeterX(), 3937);
            QVERIFY(!pagina->allGray());
            // Ends the loop if the feeder never runs out.
            QVERIFY(++pagine <= 10);
        }
        QCOMPARE(pagine, 10);
    }

    void theGlassCanBeStoppedAndUsedAgain()
    {
        Scanner scanner(u"test:1"_s, {.colori = false});
        QVERIFY(!scanner.usaAlimentatore());
        // A callback that returns false stops the scan, and no page comes back.
        QVERIFY(!scanner.pagina([](int) { return false; }));
        int arrivati = 0;
        const auto pagina = scanner.pagina([&](int centesimi) { return arrivati = centesimi, true; });
        QVERIFY(pagina && pagina->allGray());
        QCOMPARE(arrivati, 100);
    }

    void aScannerThatIsGoneIsReported() { QVERIFY_THROWS_EXCEPTION(Errore, Scanner(u"nessuno:0"_s, {})); }
};

PROVA(TestScanner)
#include "test_scanner.moc"
