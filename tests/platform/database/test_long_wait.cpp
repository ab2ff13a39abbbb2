#include "platform/database/database.h"
#include "platform/database/long_wait.h"
#include "platform/values/long_work.h"
#include "support/test_main.h"

using namespace std::chrono_literals;

// The user stops whatever he is shown.
class TestAttesaLunga : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup() { AttesaLunga::mostraCon({}); }
    void fermarsiNonLasciaNullaAMeta();
    void siRinunciaAdAspettareUnAltraPostazione();

private:
    int m_mostrate = 0;
};

void TestAttesaLunga::init()
{
    m_mostrate = 0;
    AttesaLunga::nuovaAzione();
    const auto mostra = [this](const QString &, bool) {
        ++m_mostrate;
        return [] { return false; };
    };
    AttesaLunga::mostraCon(mostra, 0ms);
}

void TestAttesaLunga::fermarsiNonLasciaNullaAMeta()
{
    const QTemporaryDir cartella;
    Database db(cartella.filePath(u"a.mdb"_s), Database::CreaSeManca);
    db.esegui(u"CREATE TABLE numeri (n)"_s);
    const QString molti =
        u"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c WHERE n < 20000) SELECT max(n) FROM c"_s;

    QVERIFY_THROWS_EXCEPTION(Interrotto, db.esegui(u"CREATE TEMP TABLE elenco AS "_s + molti));
    QVERIFY(!db.esisteTabella(u"elenco"_s));
    QVERIFY_THROWS_EXCEPTION(Interrotto, db.valore(molti));
    QCOMPARE(db.esegui(u"INSERT INTO numeri "_s + molti), 1); // nothing would take back what came before it
    {
        Transazione transazione(db);
        db.esegui(u"INSERT INTO numeri VALUES (1)"_s);
        QVERIFY_THROWS_EXCEPTION(Interrotto, db.esegui(u"INSERT INTO numeri "_s + molti));
        QVERIFY_THROWS_EXCEPTION(Errore, db.esegui(u"INSERT INTO numeri VALUES (2)"_s));
        QVERIFY_THROWS_EXCEPTION(Errore, Transazione{db});
        QVERIFY_THROWS_EXCEPTION(Errore, transazione.conferma());
    }
    QCOMPARE(m_mostrate, 3);
    QCOMPARE(db.valore(u"SELECT group_concat(n) FROM numeri"_s), u"20000"_s);
}

void TestAttesaLunga::siRinunciaAdAspettareUnAltraPostazione()
{
    const QTemporaryDir cartella;
    Database altra(cartella.filePath(u"a.mdb"_s), Database::CreaSeManca);
    altra.esegui(u"CREATE TABLE numeri (n)"_s);
    Database nostra(altra.percorso());
    {
        const Transazione sua(altra);
        QVERIFY_THROWS_EXCEPTION(DatabaseOccupato, Transazione{nostra});
        QCOMPARE(m_mostrate, 1);
    }
    QCOMPARE(nostra.esegui(u"INSERT INTO numeri VALUES (1)"_s), 1);
}

PROVA(TestAttesaLunga)
#include "test_long_wait.moc"
