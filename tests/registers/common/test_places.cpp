/*
 * Checks the lookup of Italian places and the address checks built on it. Luoghi finds a comune
 * from its CAP, asking the user when several fit, and splits a street from its house number.
 * Recapito lists what is wrong with a CAP, comune and provincia, or fills in the missing ones.
 * AvvisoIndirizzo ties both to the input boxes, and a setting decides when it acts.
 */
#include "core/setting_names.h"
#include "registers/common/places/address_check.h"
#include "registers/common/places/places.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestLuoghi : public QObject
{
    Q_OBJECT

private slots:
    void comuneDaCap();
    void indirizzoCivico();
    void province();
    void rilievi_data();
    void rilievi();
    void completa_data();
    void completa();
    void avvisoSegueLeCaselle();
};

void TestLuoghi::comuneDaCap()
{
    RegistroProva prova;
    // A dash stands for no comune found, so that case can be compared as text too.
    const auto nome = [&](const QString &cap, const QString &preferito = {}) {
        const auto comune = Luoghi::comuneDaCap(prova.sessione, cap, preferito);
        return comune ? comune->nome : u"-"_s;
    };
    QCOMPARE(nome(u"40100"_s), u"BOLOGNA"_s);
    QCOMPARE(nome(u"40121"_s), u"BOLOGNA"_s);
    QCOMPARE(nome(u"4012"_s), u"-"_s);
    QCOMPARE(nome(u"99999"_s), u"-"_s);
    // Leaves two current comuni and one ended under the same CAP. The ended one must not be
    // offered.
    prova.db.eseguiTutti(u"DELETE FROM italia_comuni WHERE Cap = '24060';"
                         "INSERT INTO italia_comuni (Comune, Provincia, Cap, DataFine) VALUES "
                         "('PRIMO', 'BG', '24060', NULL), ('SECONDO', 'BG', '24060', NULL), "
                         "('VECCHIO', 'BG', '24060', '1990-12-31')"_s);
    // The preferred name settles the choice whatever its case, so no question is asked.
    QCOMPARE(nome(u"24060"_s, u"Secondo"_s), u"SECONDO"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList());
    // The answer is queued before the call that asks for it. It is a position in the numbered
    // list, so "2" gives SECONDO, and "3" falls outside the two entries and gives nothing.
    prova.dialogo.scrivi(u"2"_s);
    QCOMPARE(nome(u"24060"_s), u"SECONDO"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"1. PRIMO (BG)\n2. SECONDO (BG)"_s});
    prova.dialogo.scrivi(u"3"_s);
    QCOMPARE(nome(u"24060"_s), u"-"_s);
}

void TestLuoghi::indirizzoCivico()
{
    // A number inside the name stays with the street: in "VIA 4 NOVEMBRE 12/A INT. B" the split
    // comes before 12/A, and "VIA 25 APRILE" has no house number at all. The comma is dropped,
    // with or without a space after it.
    for (const auto &[indirizzo, atteso] : {std::pair(u"VIA ROMA, 90"_s, u"VIA ROMA|90"_s),
                                            {u"VIA ROMA,12"_s, u"VIA ROMA|12"_s},
                                            {u" VIA GIUSEPPE VERDI "_s, u"VIA GIUSEPPE VERDI|"_s},
                                            {u"VIA 4 NOVEMBRE 12/A INT. B"_s, u"VIA 4 NOVEMBRE|12/A INT. B"_s},
                                            {u"VIA 25 APRILE"_s, u"VIA 25 APRILE|"_s},
                                            {u"1° MAGGIO 3"_s, u"1° MAGGIO|3"_s},
                                            {u"CASCINA"_s, u"CASCINA|"_s},
                                            {QString(), u"|"_s}}) {
        const auto [via, civico] = Luoghi::separaIndirizzoCivico(indirizzo);
        QCOMPARE(via + u'|' + civico, atteso);
    }
}

void TestLuoghi::province()
{
    RegistroProva prova;
    QCOMPARE(Luoghi::nomeProvincia(prova.db, u"RE"_s), u"Reggio Emilia"_s);
    // A code without a name comes back unchanged.
    QCOMPARE(Luoghi::nomeProvincia(prova.db, u"EE"_s), u"EE"_s);
}

void TestLuoghi::rilievi_data()
{
    // The three texts are the CAP, the comune and the provincia, in the order of Recapito's
    // fields.
    QTest::addColumn<QStringList>("indirizzo");
    QTest::addColumn<QString>("atteso");
    const auto caso = [](const char *nome, const QStringList &indirizzo, const QString &atteso) {
        QTest::newRow(nome) << indirizzo << atteso;
    };
    caso("giusto", {u"40121"_s, u"Bologna"_s, u"bo"_s}, {});
    caso("vuoto", {{}, {}, {}}, {});
    // The provincia EE turns the checks off, so even "X" passes as a CAP.
    caso("estero", {u"X"_s, u"PARIS"_s, u"EE"_s}, {});
    // Several findings are joined by a dash in a single text.
    caso("solo il CAP", {u"40121"_s, {}, {}}, u"Comune mancante! - Provincia mancante!"_s);
    caso("senza CAP", {{}, u"BOLOGNA"_s, u"BO"_s}, u"CAP mancante!"_s);
    caso("non cinque cifre", {u"4012"_s, u"BOLOGNA"_s, u"BO"_s}, u"CAP (4012) errato!"_s);
    caso("inesistente", {u"99999"_s, u"BOLOGNA"_s, u"BO"_s}, u"CAP (99999) non trovato!"_s);
    caso("cessato", {u"40999"_s, u"VECCHIO"_s, u"BO"_s}, u"CAP (40999) cessato dal 31/12/1990"_s);
    // The comune is current, so its own CAP and provincia are suggested. For the ended one in the
    // next case no correct data can be offered.
    caso("di un altro comune", {u"40121"_s, u"SAN GIULIANO TERME"_s, u"PI"_s},
         u"CAP (40121) incoerente con il Comune (SAN GIULIANO TERME) - Dati corretti: 56017 SAN GIULIANO TERME (PI)"_s);
    caso("di un comune cessato", {u"40121"_s, u"PORRETTA TERME"_s, u"BO"_s},
         u"CAP (40121) incoerente con il Comune (PORRETTA TERME)"_s);
    // CAP and comune agree here and just the provincia is wrong, so the suggestion stands alone.
    caso("altra provincia", {u"56017"_s, u"SAN GIULIANO TERME"_s, u"LI"_s},
         u"Dati corretti: 56017 SAN GIULIANO TERME (PI)"_s);
}

void TestLuoghi::rilievi()
{
    QFETCH(const QStringList, indirizzo);
    RegistroProva prova;
    prova.db.eseguiTutti(u"INSERT INTO italia_comuni (Comune, Provincia, Cap, DataFine) VALUES "
                         "('VECCHIO', 'BO', '40999', '1990-12-31')"_s);
    // The extra parentheses are needed because QTEST is a macro and would split its arguments at
    // the commas inside the braces.
    QTEST((Recapito{indirizzo[0], indirizzo[1], indirizzo[2]}.rilievi(prova.db)), "atteso");
}

void TestLuoghi::completa_data()
{
    QTest::addColumn<QStringList>("indirizzo");
    QTest::addColumn<QStringList>("atteso");
    QTest::newRow("dal CAP") << QStringList{u"56017"_s, {}, {}}
                             << QStringList{u"56017"_s, u"SAN GIULIANO TERME"_s, u"PI"_s};
    // The comune is matched whatever its case, but stays as it was typed.
    QTest::newRow("dal comune") << QStringList{{}, u"San Giuliano Terme"_s, {}}
                                << QStringList{u"56017"_s, u"San Giuliano Terme"_s, u"PI"_s};
    // BOLOGNA has more than one CAP, so the CAP stays empty while the provincia can still be
    // filled in.
    QTest::newRow("CAP generico") << QStringList{{}, u"BOLOGNA"_s, {}} << QStringList{{}, u"BOLOGNA"_s, u"BO"_s};
    // Two comuni share this name, so nothing is guessed. In the next case the provincia CO singles
    // one out and its CAP follows.
    QTest::newRow("due con lo stesso nome") << QStringList{{}, u"LIVO"_s, {}} << QStringList{{}, u"LIVO"_s, {}};
    QTest::newRow("deciso dalla provincia")
        << QStringList{{}, u"LIVO"_s, u"CO"_s} << QStringList{u"22010"_s, u"LIVO"_s, u"CO"_s};
    QTest::newRow("comune cessato") << QStringList{{}, u"PORRETTA TERME"_s, {}}
                                    << QStringList{{}, u"PORRETTA TERME"_s, {}};
    // A comune that does not match the CAP is kept, and the provincia is not filled in from the
    // CAP either.
    QTest::newRow("scritto a mano resta")
        << QStringList{u"56017"_s, u"FRAZIONE"_s, {}} << QStringList{u"56017"_s, u"FRAZIONE"_s, {}};
}

void TestLuoghi::completa()
{
    QFETCH(const QStringList, indirizzo);
    RegistroProva prova;
    Recapito recapito{indirizzo[0], indirizzo[1], indirizzo[2]};
    recapito.completa(prova.db);
    QTEST((QStringList{recapito.cap, recapito.comune, recapito.provincia}), "atteso");
}

void TestLuoghi::avvisoSegueLeCaselle()
{
    RegistroProva prova;
    // The window owns the boxes and the warning through Qt's parent link and deletes them at the
    // end of the test.
    QWidget finestra;
    auto *cap = new CampoTesto(5, &finestra);
    auto *comune = new CampoTesto(50, &finestra);
    auto *provincia = new CampoTesto(2, &finestra);
    auto *avviso = new AvvisoIndirizzo(prova.sessione, cap, comune, provincia);
    avviso->setParent(&finestra);
    // Setting the text from code does not emit editingFinished, so the signal is sent by hand, as
    // if the user had left the box.
    const auto lascia = [&](CampoTesto *casella, const QString &testo) {
        casella->setText(testo);
        emit casella->editingFinished();
    };
    lascia(cap, u"56017"_s);
    QCOMPARE(comune->text(), QString()); // switched off

    // With 2 the boxes are completed and checked as soon as one is left.
    prova.impostazioni.imposta(Impostazioni::CtrlCapComuneProv, 2);
    lascia(cap, u"56017"_s);
    QCOMPARE(comune->text(), u"SAN GIULIANO TERME"_s);
    // isHidden is used because the window is never shown, and isVisible would be false in any
    // case.
    QVERIFY(avviso->isHidden());
    lascia(provincia, u"LI"_s);
    QVERIFY(!avviso->isHidden());
    QCOMPARE(avviso->toolTip(), u"Dati corretti: 56017 SAN GIULIANO TERME (PI)"_s);
    QCOMPARE(avviso->salvato(), QString());

    // With 1, leaving a box no longer updates the warning. It stays although PI is right, until
    // mostrato checks the record again.
    prova.impostazioni.imposta(Impostazioni::CtrlCapComuneProv, 1);
    lascia(provincia, u"PI"_s);
    QVERIFY(!avviso->isHidden()); // only whole records now
    avviso->mostrato();
    QVERIFY(avviso->isHidden());
}

PROVA(TestLuoghi)
#include "test_places.moc"
