/*
 * Checks the SQL conditions that are made from text typed by a user. A condition's text is joined
 * to the WHERE clause and its values are bound apart, and each test runs the result on a database
 * in memory. The first test compares the names found, the second reads the query plan, and the
 * third goes through the alphabet.
 */
#include "platform/database/database.h"
#include "platform/database/names.h"
#include "support/test_main.h"

// Whatever a user types is only text, and searches by its beginning use the index.
class TestCondizioni : public QObject
{
    Q_OBJECT

private slots:
    void testoDigitato_data();
    void testoDigitato();
    void iniziaConUsaLIndice();
    void ogniIniziale();
};

void TestCondizioni::testoDigitato_data()
{
    QTest::addColumn<QString>("cercato");
    QTest::addColumn<QString>("inizia");
    QTest::addColumn<QString>("contiene");
    // The searched text names the row, cut to 20 characters because one case has 10000.
    const auto riga = [](const QString &cercato, const QString &inizia, const QString &contiene) {
        QTest::newRow(qPrintable(cercato.left(20))) << cercato << inizia << contiene;
    };
    riga(u"o'b"_s, u"O'BRIEN"_s, u"O'BRIEN"_s);
    // The sign must be found as itself: as a wildcard it would bring back all eleven names.
    riga(u"%"_s, u"%SCONTO"_s, u"%SCONTO 100%"_s);
    riga(u"100%"_s, u"100%"_s, u"100%"_s);
    // ACB is in the table for this case: an underscore taken as a wildcard would find it too.
    riga(u"a_"_s, u"A_B"_s, u"A_B"_s);
    riga(u"["_s, u"[X]"_s, u"[X]"_s);
    riga(u"\""_s, u"\"TRA VIRGOLETTE\""_s, u"\"TRA VIRGOLETTE\""_s);
    riga(u"\\"_s, u"\\"_s, u"\\"_s);
    // NOCASE folds only the ASCII letters, so reaching Ò from ò takes more than the collation of
    // the column.
    riga(u"nicolò"_s, u"NICOLÒ NICOLÒZZI"_s, u"NICOLÒ NICOLÒZZI"_s);
    riga(u"nicoz"_s, u""_s, u""_s);
    riga(u"12"_s, u"123"_s, u"123"_s);
    riga(QString(10000, u'x'), u""_s, u""_s);
}

void TestCondizioni::testoDigitato()
{
    QFETCH(QString, cercato);
    Database db(u":memory:"_s, Database::CreaSeManca);
    db.eseguiTutti(u"CREATE TABLE t (nome TEXT COLLATE NOCASE)"_s);
    for (const QString &nome : {u"O'BRIEN"_s, u"%SCONTO"_s, u"100%"_s, u"A_B"_s, u"ACB"_s, u"[X]"_s,
                                u"\"TRA VIRGOLETTE\""_s, u"\\"_s, u"NICOLÒ"_s, u"NICOLÒZZI"_s, u"123"_s})
        db.esegui(u"INSERT INTO t VALUES (?)"_s, nome);
    const auto trovati = [&db](const Condizione &dove) {
        QStringList nomi;
        // There is no ORDER BY: the expected strings list the names in the order in which they
        // were inserted.
        for (const Riga &riga : db.righe(u"SELECT nome FROM t WHERE "_s + dove.testo, dove.valori))
            nomi << riga.testo(0);
        return nomi.join(u' ');
    };
    QTEST(trovati(iniziaCon(u"nome"_s, cercato)), "inizia");
    QTEST(trovati(contiene(u"nome"_s, cercato)), "contiene");
}

void TestCondizioni::iniziaConUsaLIndice()
{
    Database db(u":memory:"_s, Database::CreaSeManca);
    db.eseguiTutti(u"CREATE TABLE t (nome TEXT COLLATE NOCASE, altro TEXT); CREATE INDEX i ON t (nome)"_s);
    const Condizione dove = iniziaCon(u"t.nome"_s, u"De L"_s);
    const auto piano = db.primaRiga(u"EXPLAIN QUERY PLAN SELECT * FROM t WHERE "_s + dove.testo, dove.valori);
    // Two bounds on the index: a condition that the engine could not turn into a range would show
    // up here as a scan.
    QCOMPARE(piano->testo(u"detail"), u"SEARCH t USING INDEX i (nome>? AND nome<?)"_s);
    // This text follows WHERE 1 directly, so it has to bring its own AND. The first row of the
    // plan tells that the halves of its OR each go through an index.
    const Condizione nome = eNomeIniziaCon(u"t.nome"_s, u"De L"_s);
    QCOMPARE(db.primaRiga(u"EXPLAIN QUERY PLAN SELECT * FROM t WHERE 1"_s + nome.testo, nome.valori)->testo(u"detail"),
             u"MULTI-INDEX OR"_s);
}

void TestCondizioni::ogniIniziale()
{
    Database db(u":memory:"_s, Database::CreaSeManca);
    for (char16_t lettera = u'A'; lettera <= u'Z'; ++lettera) {
        // Q gives the name QORZI and the search qo. The column comes from a bare literal, without
        // the NOCASE of the other tests, so the condition must bridge the difference of case
        // itself.
        const QString nome = lettera + u"ORZI"_s;
        const Condizione inizia = eNomeIniziaCon(u"nome"_s, nome.left(2).toLower());
        QVERIFY2(db.esiste(u"SELECT 1 FROM (SELECT '%1' AS nome) WHERE 1"_s.arg(nome) + inizia.testo, inizia.valori),
                 qPrintable(nome));
    }
}

PROVA(TestCondizioni)
#include "test_condition.moc"
