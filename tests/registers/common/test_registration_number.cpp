/*
 * Checks how a registration number is worked out for members and for trainees, in two shapes: an
 * SQL expression that a query can embed, and plain text for a single person. The member cases come
 * as rows of edition, client code, column values and expected results, and each builds its own
 * test register with one member. The queries carry no WHERE, so every test relies on its own
 * inserted row being the one read.
 */
#include "registers/common/people/registration_number.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestNumeroIscrizione : public QObject
{
    Q_OBJECT

private slots:
    void iscritti_data();
    void iscritti();
    void praticanti_data();
    void praticanti();
    void senzaNumero();
};

void TestNumeroIscrizione::iscritti_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("cliente");
    QTest::addColumn<QVariantMap>("valori");
    QTest::addColumn<QStringList>("atteso"); // number first, without letter, letter first, section
    const auto caso = [](const char *nome, const QString &edizione, const QString &cliente, const QVariantMap &valori,
                         const QStringList &atteso) { QTest::newRow(nome) << edizione << cliente << valori << atteso; };
    // The two numbers differ on purpose: a result with 12 was taken from nr_collegio, one with 77
    // from nr_sezione.
    const QVariantMap sezioneA{{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 77}, {u"nr_collegio"_s, 12}};
    // QVariantMap::insert replaces equal keys, so sezioneA wins over altro: a case can add columns
    // this way but not change Set, nr_sezione or nr_collegio.
    const auto con = [&](QVariantMap altro) {
        altro.insert(sezioneA);
        return altro;
    };

    caso("numero del collegio", u"TESSAVORNE"_s, {}, sezioneA, {u"12"_s, u"12"_s, u"12"_s, u"A"_s});
    caso("elenco speciale", u"TESSAVORNE"_s, {}, con({{u"fl_iscritto_elenco"_s, 1}, {u"nr_elenco"_s, 5}}),
         {u"5"_s, u"5"_s, u"5"_s, u"A"_s});
    // No list flag here: the empty current status together with CA on the list is enough for 5 to
    // be chosen over 12.
    caso("cancellato dall'elenco speciale", u"TESSAVORNE"_s, {},
         con({{u"cd_stato_attuale"_s, QVariant()}, {u"cd_stato_elenco"_s, u"CA"_s}, {u"nr_elenco"_s, 5}}),
         {u"5"_s, u"5"_s, u"5"_s, u"A"_s});
    // A negative number counts as none: the SQL forms give a dash, the text form an empty string.
    caso("domanda presentata", u"TESSAVORNE"_s, {}, {{u"nr_collegio"_s, -3}}, {u"-"_s, u"-"_s, u""_s, u"-"_s});
    caso("lettera e numero del collegio", u"SOLVARIS"_s, {}, sezioneA, {u"12 A"_s, u"12"_s, u"A 12"_s, u"A"_s});
    caso("sezione", u"FALCORIN"_s, {}, sezioneA, {u"77 A"_s, u"77"_s, u"A 77"_s, u"A"_s});
    caso("due sezioni", u"CARVENTI"_s, {}, con({{u"SetBis"_s, u"O"_s}}), {u"77 A"_s, u"77"_s, u"A 77"_s, u"A O"_s});
    // This client pads to five digits and appends the check letter, so 77 with X reads 00077 X.
    // The form without letter stays 77.
    caso("cinque cifre e controllo", u"FALCORIN"_s, u"QZA-01"_s, con({{u"controllo_qza01"_s, u"X"_s}}),
         {u"00077 X"_s, u"77"_s, u"00077 X"_s, u"A"_s});
    // With no check letter, section B goes in front with neither space nor padding: 8 becomes B8.
    caso("sezione B senza controllo", u"FALCORIN"_s, u"QZA-01"_s, {{u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 8}},
         {u"B8"_s, u"8"_s, u"B8"_s, u"B"_s});
    caso("vecchio ordinamento senza lettera", u"FALCORIN"_s, u"QZA-03"_s, con({{u"fl_old_ordinamento"_s, 1}}),
         {u"77"_s, u"77"_s, u"77"_s, u"A"_s});
}

void TestNumeroIscrizione::iscritti()
{
    QFETCH(const QString, edizione);
    QFETCH(const QString, cliente);
    QFETCH(const QVariantMap, valori);
    RegistroProva prova(edizione, cliente);
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, valori);
    const auto leggi = [&](const QString &espressione) {
        return prova.db.valore(u"SELECT "_s + espressione + u" FROM ragioniere"_s).toString();
    };
    // The order must match the atteso column. The third value is the only one asked for by member
    // key instead of through a query.
    const QStringList trovati{leggi(NumeroIscrizione::espressione(prova.sessione, u"C")),
                              leggi(NumeroIscrizione::espressione(prova.sessione, u"C", true)),
                              NumeroIscrizione::testo(prova.sessione, u"C", membro),
                              leggi(NumeroIscrizione::espressioneSezione(prova.sessione, u"C"))};
    QTEST(trovati, "atteso");
}

void TestNumeroIscrizione::praticanti_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("atteso");
    QTest::newRow("chiave") << u"TESSAVORNE"_s << u"9"_s;
    QTest::newRow("sezione") << u"DORVALIS"_s << u"31 B"_s;
    QTest::newRow("sezione, con il numero del collegio") << u"KELVANTO"_s << u"31 B"_s;
    QTest::newRow("sezione senza lettera") << u"MERIDANT"_s << u"31"_s;
}

void TestNumeroIscrizione::praticanti()
{
    QFETCH(const QString, edizione);
    RegistroProva prova(edizione);
    // Key 9 and section number 31 differ, so the result tells which column an edition numbers its
    // trainees by.
    prova.db.eseguiTutti(u"INSERT INTO praticante (cd_matr, sezione, nr_sezione) VALUES (9, 'B', 31)"_s);
    const QString numero = NumeroIscrizione::espressione(prova.sessione, u"P");
    const QString trovato = prova.db.valore(u"SELECT "_s + numero + u" FROM praticante"_s).toString();
    QTEST(trovato, "atteso");
}

void TestNumeroIscrizione::senzaNumero()
{
    RegistroProva prova(u"FALCORIN"_s);
    // A section without nr_sezione: the letter alone does not make a number.
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"Set"_s, u"A"_s}});
    const QString numero = NumeroIscrizione::espressione(prova.sessione, u"C");
    QCOMPARE(prova.db.valore(u"SELECT "_s + numero + u" FROM ragioniere"_s).toString(), u"-"_s);
    QCOMPARE(NumeroIscrizione::testo(prova.sessione, u"C", membro), QString());
}

PROVA(TestNumeroIscrizione)
#include "test_registration_number.moc"
