#include "platform/database/row_update.h"
#include "support/test_main.h"

// Two people change one row: each change survives, or its author hears of it.
class TestRigaLetta : public QObject
{
    Q_OBJECT

private slots:
    void scriveSoloCioCheCambia();
    void chiArrivaSecondoLoSa();
};

namespace {

const Condizione prima{u"id = ?"_s, {1}};

struct Prova
{
    Prova() : db(u":memory:"_s, Database::CreaSeManca)
    {
        db.eseguiTutti(u"CREATE TABLE t (id INTEGER PRIMARY KEY, nome TEXT COLLATE NOCASE, telefono TEXT);"
                       "INSERT INTO t VALUES (1, 'Rossi', NULL)"_s);
    }
    Record leggi() { return *db.primaRiga(u"SELECT * FROM t"_s); }
    Database db;
};

} // namespace

void TestRigaLetta::scriveSoloCioCheCambia()
{
    Prova prova;
    Record mia = prova.leggi();
    Record sua = prova.leggi();
    aggiornaLetta(prova.db, u"t"_s, mia, {{u"nome"_s, u"O'Brien"_s}}, prima);
    aggiornaLetta(prova.db, u"t"_s, sua, {{u"telefono"_s, u"051"_s}}, prima);
    QCOMPARE(prova.leggi().testo(u"nome"), u"O'Brien"_s);
    QCOMPARE(prova.leggi().testo(u"telefono"), u"051"_s);
}

void TestRigaLetta::chiArrivaSecondoLoSa()
{
    Prova prova;
    Record mia = prova.leggi();
    Record sua = prova.leggi();
    aggiornaLetta(prova.db, u"t"_s, mia, {{u"nome"_s, u"ROSSI"_s}},
                  prima); // only capitals differ: a change all the same
    const QVariantMap modifica{{u"nome"_s, u"Bianchi"_s}, {u"telefono"_s, u"051"_s}};
    QVERIFY_THROWS_EXCEPTION(CambiatoNelFrattempo, aggiornaLetta(prova.db, u"t"_s, sua, modifica, prima));
    QCOMPARE(prova.leggi().testo(u"nome"), u"ROSSI"_s);
    QVERIFY(prova.leggi().nullo(u"telefono"));
    aggiornaLetta(prova.db, u"t"_s, sua, modifica, prima); // he has seen it and insists
    QCOMPARE(prova.leggi().testo(u"nome"), u"Bianchi"_s);

    Record poi = prova.leggi();
    prova.db.esegui(u"UPDATE t SET telefono = NULL"_s); // emptied is changed, too
    QVERIFY_THROWS_EXCEPTION(CambiatoNelFrattempo, aggiornaLetta(prova.db, u"t"_s, poi, modifica, prima));

    prova.db.esegui(u"DELETE FROM t"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, aggiornaLetta(prova.db, u"t"_s, sua, modifica, prima));
}

PROVA(TestRigaLetta)
#include "test_row_update.moc"
