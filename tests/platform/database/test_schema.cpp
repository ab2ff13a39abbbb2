#include "core/new_register.h"
#include "core/session.h"
#include "platform/database/database.h"
#include "platform/database/schema.h"
#include "support/test_main.h"

class TestSchema : public QObject
{
    Q_OBJECT

private slots:
    void unErroreDiceFileERiga_data();
    void unErroreDiceFileERiga();
    void ogniSchemaSiCrea_data();
    void ogniSchemaSiCrea();
    void unRegistroNuovoInUnSecondo_data();
    void unRegistroNuovoInUnSecondo();
};

void TestSchema::unErroreDiceFileERiga_data()
{
    QTest::addColumn<QByteArray>("testo");
    QTest::addColumn<QString>("dove");
    QTest::newRow("tipo") << QByteArray("table a\n  x integer key\n  y numero # wrong\n")
                          << u"riga 3: tipo sconosciuto 'numero'"_s;
    QTest::newRow("parola") << QByteArray("table a\n  x integer chiave\n") << u"riga 2: parola sconosciuta 'chiave'"_s;
    QTest::newRow("senza tabella") << QByteArray("# empty\n  x integer\n")
                                   << u"riga 2: una colonna prima della sua tabella"_s;
    QTest::newRow("riferimento") << QByteArray("table a\n  x integer\n  reference x b(y)\n")
                                 << u"riga 3: riferimento non valido"_s;
}

void TestSchema::unErroreDiceFileERiga()
{
    QFETCH(QByteArray, testo);
    QFETCH(QString, dove);
    QTemporaryFile file;
    QVERIFY(file.open() && file.write(testo) == testo.size() && file.flush());
    try {
        Schema::leggi(file.fileName());
        QFAIL("accepted");
    } catch (const std::exception &errore) {
        QCOMPARE(QString::fromUtf8(errore.what()), file.fileName() + u", "_s + dove);
    }
}

void TestSchema::ogniSchemaSiCrea_data()
{
    QTest::addColumn<QString>("percorso");
    for (const QFileInfo &file : QDir(Cartelle::di({}).dati + u"schema"_s).entryInfoList({u"*.schema"_s}))
        QTest::newRow(qPrintable(file.baseName())) << file.filePath();
}

void TestSchema::ogniSchemaSiCrea()
{
    QFETCH(QString, percorso);
    const QTemporaryDir cartella;
    Database db(cartella.filePath(u"nuovo.mdb"_s), Database::CreaSeManca);
    const Schema schema = Schema::leggi(percorso);
    schema.crea(db);
    for (const TabellaSchema &tabella : schema.tabelle())
        db.esegui(u"DELETE FROM "_s + identificatore(tabella.nome)); // refused when a reference to it names no key
}

void TestSchema::unRegistroNuovoInUnSecondo_data()
{
    QTest::addColumn<QString>("edizione");
    for (const Edizione &edizione : Edizione::tutte())
        QTest::newRow(qPrintable(edizione.codice)) << edizione.codice;
}

void TestSchema::unRegistroNuovoInUnSecondo()
{
    QFETCH(QString, edizione);
    const QTemporaryDir cartella;
    const QString percorso = cartella.filePath(u"Kestrova.mdb"_s);
    const std::clock_t inizio = std::clock(); // our own time, however busy the machine is
    creaRegistro(percorso, Cartelle::di({}).dati, {Edizione::trova(edizione), {}, u"ORDINE"_s, u"BOLOGNA"_s, u"BO"_s});
    const double secondi = double(std::clock() - inizio) / CLOCKS_PER_SEC;
    QVERIFY2(secondi < 1, qPrintable(QString::number(secondi)));

    Database db(percorso);
    QVERIFY(!db.esiste(u"PRAGMA foreign_key_check"_s));
    QCOMPARE(db.valore(u"SELECT Valore FROM VekGenerali WHERE Nome = 'AppName'"_s).toString(), edizione.toLower());
}

PROVA(TestSchema)
#include "test_schema.moc"
