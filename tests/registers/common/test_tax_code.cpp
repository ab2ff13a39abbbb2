/*
 * Checks Italian tax codes in both directions. Going forward, the birthplace is looked up in the
 * database as a place code, which is then passed with the person's data to the calculation. Going
 * back, a code is decoded into town, province, country, date and sex, with a reference date to
 * settle the century. Validation and the comparison with a name work on the text alone and need no
 * register.
 */
#include "registers/common/people/tax_code.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestCodiceFiscale : public QObject
{
    Q_OBJECT

private slots:
    void calcola_data();
    void calcola();
    void datiMancanti();
    void comuneValidoAllaNascita();
    void valido_data();
    void valido();
    void errore_data();
    void errore();
    void datiNascita_data();
    void datiNascita();
};

// The persona list holds surname, name, sex, town, province and, for those born abroad, the
// country as an optional sixth item.
void TestCodiceFiscale::calcola_data()
{
    QTest::addColumn<QStringList>("persona");
    QTest::addColumn<QDate>("nascita");
    QTest::addColumn<QString>("atteso");
    const auto caso = [](const char *nome, const QStringList &persona, QDate nascita, const QString &atteso) {
        QTest::newRow(nome) << persona << nascita << atteso;
    };
    // RSS and MRA are the consonants of the two names, topped up with a vowel for Mario; then come
    // 85 for the year, T for December, 10 for the day, A562 for the town and S as check letter.
    caso("uomo", {u"Rossi"_s, u"Mario"_s, u"M"_s, u"San Giuliano Terme"_s, u"PI"_s}, {1985, 12, 10},
         u"RSSMRA85T10A562S"_s);
    // For women 40 is added to the day, so 12 becomes 52.
    caso("donna", {u"BIANCHI"_s, u"ANNA"_s, u"F"_s, u"BOLOGNA"_s, u"BO"_s}, {1975, 3, 12}, u"BNCNNA75C52A944S"_s);
    // With four or more consonants a first name gives the first, third and fourth: M, C, H, L
    // yields MHL. A surname gives its first three, here DNG, once accent and apostrophe are
    // dropped.
    caso("quattro consonanti, apostrofo", {u"D'Àngelo"_s, u"Michele Luca"_s, u"M"_s, u"ROMA"_s, u"RM"_s}, {1968, 9, 8},
         u"DNGMHL68P08H501K"_s);
    // Names too short for three letters are filled with X: FO gives FOX, IA gives IAX. The place
    // code is that of the country, Z110, not of the city.
    caso("nomi corti, nata in Francia", {u"FO"_s, u"IA"_s, u"F"_s, u"PARIGI"_s, u"EE"_s, u"FRANCIA"_s}, {1960, 6, 5},
         u"FOXIAX60H45Z110E"_s);
}

void TestCodiceFiscale::calcola()
{
    QFETCH(const QStringList, persona);
    QFETCH(const QDate, nascita);
    RegistroProva prova;
    // value(5) yields an empty string for the lists that have no country, where an index would run
    // past the end.
    const CodiceFiscale::Persona dati{persona[0], persona[1], persona[2],      nascita,
                                      persona[3], persona[4], persona.value(5)};
    QTEST(CodiceFiscale::calcola(dati, CodiceFiscale::codiceLuogo(prova.db, dati)), "atteso");
}

void TestCodiceFiscale::datiMancanti()
{
    const CodiceFiscale::Persona intera{u"ROSSI"_s, u"MARIO"_s, u"M"_s, {1985, 12, 10}};
    // Turns the outcome into one string, either the code or the text of the Errore, so both can be
    // compared the same way.
    const auto messaggio = [](const CodiceFiscale::Persona &persona, const QString &luogo) {
        try {
            return CodiceFiscale::calcola(persona, luogo);
        } catch (const Errore &errore) {
            return QString::fromUtf8(errore.what());
        }
    };
    const QString incompleti = u"Dati incompleti per il calcolo del codice fiscale: "_s;
    // The missing birthplace shows up as an empty place code, not as an empty town in persona.
    QCOMPARE(messaggio(intera, {}), incompleti + u"luogo di nascita"_s);
    CodiceFiscale::Persona persona = intera;
    persona.nascita = {};
    // A blank counts as missing, and all the gaps are reported together in one message.
    persona.sesso = u" "_s;
    QCOMPARE(messaggio(persona, u"A562"_s), incompleti + u"sesso, data di nascita"_s);
    persona = intera;
    // Digits leave no letters to build from, which is a different error from an empty field.
    persona.cognome = u"123"_s;
    QCOMPARE(messaggio(persona, u"A562"_s), u"Nominativo impossibile!"_s);
}

void TestCodiceFiscale::comuneValidoAllaNascita()
{
    RegistroProva prova;
    // A second Bologna that ends on 1950-12-31. The end date is inclusive: a birth on that day
    // gives X001, one on the next day A944.
    prova.db.eseguiTutti(u"INSERT INTO italia_comuni (ISTAT, Comune, Provincia, DataFine) "
                         "VALUES ('X001', 'BOLOGNA', 'BO', '1950-12-31')"_s);
    const auto luogo = [&](QDate nascita, const QString &comune, const QString &provincia) {
        return CodiceFiscale::codiceLuogo(prova.db, {.nascita = nascita, .comune = comune, .provincia = provincia});
    };
    QCOMPARE(luogo({1950, 12, 31}, u"Bologna"_s, u"BO"_s), u"X001"_s);
    QCOMPARE(luogo({1951, 1, 1}, u"Bologna"_s, u"BO"_s), u"A944"_s);
    QCOMPARE(luogo({1980, 1, 1}, u"LIVO"_s, u"TN"_s), u"E624"_s); // two of one name
    // EE means born abroad, so an Italian town is not found under it.
    QCOMPARE(luogo({1980, 1, 1}, u"BOLOGNA"_s, u"EE"_s), QString());
    QCOMPARE(luogo({1950, 2, 17}, u"Porretta Terme"_s, u"BO"_s), u"A558"_s); // merged in 2016
    QCOMPARE(luogo({1950, 2, 17}, u"Jugoslavia"_s, u"EE"_s), u"Z118"_s);
    QCOMPARE(luogo({1950, 2, 17}, u"Città del Vaticano"_s, u"EE"_s), u"Z106"_s);
    // The accent may be written, replaced by an apostrophe or left out, and the same town is
    // found.
    for (const QString &forli : {u"Forlì"_s, u"FORLI'"_s, u"forli"_s})
        QCOMPARE(luogo({1950, 2, 17}, forli, u"FO"_s), u"D704"_s);
    // Here the accent is what tells two towns apart, since no province is given to do it.
    QCOMPARE(luogo({1980, 1, 1}, u"Paternò"_s, {}), u"G371"_s);
    QCOMPARE(luogo({1980, 1, 1}, u"Paterno"_s, {}), u"M269"_s);
    QCOMPARE(CodiceFiscale::datiNascita(prova.db, u"RSSMRA50B17A558W"_s, {2026, 1, 1}).comune, u"PORRETTA TERME"_s);
}

void TestCodiceFiscale::valido_data()
{
    QTest::addColumn<QString>("codice");
    QTest::addColumn<bool>("atteso");
    QTest::newRow("vuoto") << QString() << true;
    QTest::newRow("giusto") << u"RSSMRA85T10A562S"_s << true;
    QTest::newRow("minuscolo") << u"rssmra85t10a562s"_s << true;
    // When two people would share a code, digits are swapped for letters: the 2 of A562 becomes N,
    // and the check letter changes from S to H.
    QTest::newRow("omocodia") << u"RSSMRA85T10A56NH"_s << true;
    QTest::newRow("lettera di controllo") << u"RSSMRA85T10A562T"_s << false;
    QTest::newRow("corto") << u"RSSMRA85T10A562"_s << false;
    // An eleven-digit VAT number is accepted too. Its first ten digits add up to 33 by the Luhn
    // rule, so the last must be 7 to reach 40; 8 fails.
    QTest::newRow("partita IVA") << u"07643520567"_s << true;
    QTest::newRow("partita IVA errata") << u"07643520568"_s << false;
    QTest::newRow("segni") << u"RSSMRA85T10A5 2S"_s << false;
}

void TestCodiceFiscale::valido()
{
    QFETCH(const QString, codice);
    QTEST(CodiceFiscale::valido(codice), "atteso");
}

void TestCodiceFiscale::errore_data()
{
    QTest::addColumn<QString>("codice");
    QTest::addColumn<QString>("atteso");
    QTest::newRow("giusto") << u"RSSMRA85T10A562S"_s << QString();
    QTest::newRow("omocodia") << u"RSSMRA85T10A56NH"_s << QString();
    // B is February. This code and the next two carry a matching check letter, so only the fault
    // named in the message can be what stops them.
    QTest::newRow("30 febbraio") << u"RSSMRA85B30A562G"_s << u"La data di nascita del codice fiscale è impossibile!"_s;
    QTest::newRow("altro cognome") << u"BNCMRA85T10A562Y"_s << u"Il codice fiscale non corrisponde al cognome!"_s;
    QTest::newRow("altro nome") << u"RSSNNA85T10A562F"_s << u"Il codice fiscale non corrisponde al nome!"_s;
}

void TestCodiceFiscale::errore()
{
    QFETCH(const QString, codice);
    QTEST(CodiceFiscale::errore(codice, u"ROSSI"_s, u"MARIO"_s), "atteso");
}

void TestCodiceFiscale::datiNascita_data()
{
    QTest::addColumn<QString>("codice");
    QTest::addColumn<QStringList>("atteso");
    QTest::newRow("donna") << u"BNCNNA75C52A944S"_s
                           << QStringList{u"BOLOGNA"_s, u"BO"_s, u"ITALIA"_s, u"1975-03-12"_s, u"F"_s};
    QTest::newRow("omocodia") << u"RSSMRA85T10A56NH"_s
                              << QStringList{u"SAN GIULIANO TERME"_s, u"PI"_s, u"ITALIA"_s, u"1985-12-10"_s, u"M"_s};
    // The code holds only the country, so its name also stands in for the town.
    QTest::newRow("estero") << u"FOXIAX60H45Z110E"_s
                            << QStringList{u"FRANCIA"_s, u"EE"_s, u"FRANCIA"_s, u"1960-06-05"_s, u"F"_s};
    // Year 05 is read as 2005 because it is not after the reference date, whereas 85 above becomes
    // 1985.
    QTest::newRow("nato in questo secolo")
        << u"RSSMRA05T10A562A"_s << QStringList{u"SAN GIULIANO TERME"_s, u"PI"_s, u"ITALIA"_s, u"2005-12-10"_s, u"M"_s};
    // An unusable code gives five empty values and no exception; an invalid QDate also prints as
    // an empty string.
    QTest::newRow("senza senso") << u"RSSMRA"_s << QStringList{{}, {}, {}, {}, {}};
}

void TestCodiceFiscale::datiNascita()
{
    QFETCH(const QString, codice);
    RegistroProva prova;
    const auto dati = CodiceFiscale::datiNascita(prova.db, codice, prova.dialogo.oggi());
    const QStringList trovati{dati.comune, dati.provincia, dati.stato, dati.data.toString(Qt::ISODate), dati.sesso};
    QTEST(trovati, "atteso");
}

PROVA(TestCodiceFiscale)
#include "test_tax_code.moc"
