#include "registers/common/people/tax_code_check.h"
#include "registers/common/places/places.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/grid.h"

class TestFinestreRiferimento : public QObject
{
    Q_OBJECT

private slots:
    void codiceFiscale_data();
    void codiceFiscale();
    void codiceGiustoNonChiede();
    void comuneIgnoto();
};

namespace {

const CodiceFiscale::Persona mario{u"ROSSI"_s, u"MARIO"_s, u"M"_s, {1985, 12, 10}, u"SAN GIULIANO TERME"_s, u"PI"_s};

} // namespace

void TestFinestreRiferimento::codiceFiscale_data()
{
    QTest::addColumn<QString>("pulsante");
    QTest::addColumn<QString>("atteso");
    QTest::newRow("calcolato") << u"cmdCalcolato"_s << u"RSSMRA85T10A562S"_s;
    QTest::newRow("digitato") << u"cmdDigitato"_s << u"RSSMRA85T11A562T"_s;
    QTest::newRow("annulla") << u"cmdAnnulla"_s << u"-"_s;
}

void TestFinestreRiferimento::codiceFiscale()
{
    QFETCH(const QString, pulsante);
    RegistroProva prova;
    Pilota utente;
    std::optional<QString> codice;
    utente.quandoSiApre(u"frmFisc2", [&](Pilota &finestra) { finestra.premi(pulsante); });
    utente.agisci(u"verifica",
                  [&] { codice = CodiceFiscale::verifica(prova.sessione, nullptr, u"rssmra85t11a562t"_s, mario); });
    QTEST(codice.value_or(u"-"_s), "atteso");
}

void TestFinestreRiferimento::codiceGiustoNonChiede()
{
    RegistroProva prova;
    for (const QString &codice : {u"RSSMRA85T10A562S"_s, u"RSSMRA85T10A56NH"_s})
        QCOMPARE(CodiceFiscale::verifica(prova.sessione, nullptr, codice, mario).value(), codice);
    // Born in a place that the list doesn't know: the code itself says which.
    CodiceFiscale::Persona altrove = mario;
    altrove.comune = u"BORGO SCOMPARSO"_s;
    QVERIFY(CodiceFiscale::verifica(prova.sessione, nullptr, u"RSSMRA85T10A562S"_s, altrove));
}

void TestFinestreRiferimento::comuneIgnoto()
{
    RegistroProva prova;
    const auto cerca = [&](const QString &nome, const QString &provincia = {}) {
        const auto comune = Luoghi::cercaComune(prova.sessione, nullptr, nome, provincia);
        return comune ? comune->codice : QString();
    };
    QCOMPARE(cerca(u"Bologna"_s), u"A944"_s);
    QCOMPARE(cerca(u"Porretta Terme"_s), u"A558"_s); // merged in 2016
    QCOMPARE(cerca(u"FRANCIA"_s) + cerca(u"PARIGI"_s, u"EE"_s), QString());
    QVERIFY(!Luoghi::cercaComuneRiscossione(prova.sessione, nullptr, u"Imola"_s)); // of a service that it hasn't
    QVERIFY(prova.dialogo.detti().isEmpty());
    for (const auto &[nome, provincia] : {std::pair(u"Bolonia"_s, u"BO"_s), {QString(), u"EE"_s}}) {
        prova.dialogo.rispondi(Risposta::Si);
        QCOMPARE(cerca(nome, provincia), QString());
        QCOMPARE(prova.dialogo.detti().size(), 1);
    }

    prova.dialogo.rispondi(Risposta::No);
    Pilota utente;
    utente.quandoSiApre(u"italia", [](Pilota &finestra) {
        QVERIFY(finestra.trova<Griglia>(u"elenco")->corrente()->testo(u"comune").startsWith(u'B'));
        finestra.vaiA(u"elenco", u"comune", u"BOLOGNA"_s);
        finestra.tasto(Qt::Key_Return);
    });
    utente.agisci(u"cercaComune", [&] { QCOMPARE(cerca(u"Bolonia"_s), u"A944"_s); });
}

PROVA(TestFinestreRiferimento)
#include "test_reference_windows.moc"
