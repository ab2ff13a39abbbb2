/*
 * Builds search conditions on course certificates and runs them in SQL against two members. It
 * does so for two editions, because the table that holds the certificates is chosen by the
 * edition, and the same answers are expected from both.
 */
#include "registers/common/codes/courses.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestCorsi : public QObject
{
    Q_OBJECT

private slots:
    void condizioni_data();
    void condizioni();
};

void TestCorsi::condizioni_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::newRow("dichiarati") << u"LUMERADO"_s;
    QTest::newRow("archivio") << u"FALCORIN"_s;
}

void TestCorsi::condizioni()
{
    QFETCH(const QString, edizione);
    RegistroProva prova(edizione);
    const int anna = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const int ugo = prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    // Sismica has type 7 and Inglese type 0, so a search for type 7 can match Anna alone.
    prova.db.eseguiTutti(u"INSERT INTO attestati_frequenza VALUES ('Sismica', 7, 0), ('Inglese', 0, 0)"_s);
    const auto attestato = [&](int chiave, const QString &corso, QDate giorno) {
        prova.db.inserisci(Corsi::tabellaAttestati(prova.sessione.edizione),
                           {{u"cd_matr"_s, chiave}, {u"attfreq"_s, corso}, {u"dt_corso"_s, giorno}});
    };
    attestato(anna, u"Sismica"_s, {2020, 5, 1});
    attestato(anna, u"Inglese"_s, {2021, 6, 1});
    attestato(ugo, u"Inglese"_s, {2021, 5, 1});
    const auto trovati = [&](const Condizione &condizione) {
        // WHERE 1 holds for every row and gives eAnche something to append to; the condition's
        // values are bound separately.
        return prova.db
            .valore(u"SELECT group_concat(ds_nome) FROM ragioniere WHERE 1"_s + eAnche(condizione).testo,
                    condizione.valori)
            .toString();
    };
    const Edizione &quale = prova.sessione.edizione;
    const auto conAttestato = [&](const Corsi::Ricerca &ricerca) {
        return trovati(Corsi::conAttestato(quale, ricerca));
    };
    // A search without criteria adds no restriction at all.
    QVERIFY(Corsi::conAttestato(quale, {}).vuota());
    QCOMPARE(conAttestato({.tipo = 7}), u"ANNA"_s);
    // The first day is included: Ugo's certificate is of 2021-05-01 itself.
    QCOMPARE(conAttestato({.dal = {2021, 5, 1}}), u"ANNA,UGO"_s);
    QCOMPARE(conAttestato({.al = {2020, 12, 31}}), u"ANNA"_s);
    // It must be one certificate: of 2021 she has another course.
    QCOMPARE(conAttestato({.tipo = 7, .dal = {2021, 1, 1}}), QString());
    // The last day is included too, while Anna's Inglese, a month later, stays out.
    QCOMPARE(conAttestato({.corso = u"Inglese"_s, .al = {2021, 5, 1}}), u"UGO"_s);
}

PROVA(TestCorsi)
#include "test_courses.moc"
