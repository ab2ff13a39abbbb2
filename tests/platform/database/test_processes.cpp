#include "child_process.h"
#include "platform/database/database.h"
#include "platform/database/database_file.h"
#include "platform/database/locks.h"
#include "platform/database/odbc_line.h"
#include "platform/values/files.h"
#include "platform/values/loose_thread.h"
#include "support/test_main.h"

#include <QThread>

// Several programs on one file, as in the office.
class TestProcessi : public QObject
{
    Q_OBJECT

private slots:
    void ottoProgrammiNumeranoInsieme();
    void chiMuoreAMetaNonLasciaNulla();
    void nessunoScriveTraLaCopiaELoScambio();
    void nullaSiSmontaSottoUnDriverCheAspetta();
};

namespace {

// In memory where there is one to hand: 4,000 transactions would wait for the disk longer than for each other.
QString cartellaVeloce()
{
    return (QFileInfo(u"/dev/shm"_s).isWritable() ? u"/dev/shm"_s : QDir::tempPath()) + u"/prova-XXXXXX"_s;
}

struct FileComune
{
    FileComune()
    {
        Database db(percorso, Database::CreaSeManca);
        db.eseguiTutti(u"CREATE TABLE protocollo (numero INTEGER PRIMARY KEY, programma INTEGER);"
                       "CREATE TABLE allegati (numero INTEGER, testo TEXT)"_s);
    }
    QTemporaryDir cartella{cartellaVeloce()};
    const QString percorso = cartella.filePath(u"Kestrova.mdb"_s);
};

} // namespace

void TestProcessi::ottoProgrammiNumeranoInsieme()
{
    constexpr int programmi = 8;
    constexpr int numeri = 500;
    const FileComune file;
    std::vector<std::unique_ptr<Figlio>> figli;
    for (int programma = 0; programma < programmi; ++programma) {
        figli.push_back(std::make_unique<Figlio>([&file, programma](const Figlio &) {
            Database db(file.percorso);
            for (int i = 0; i < numeri; ++i) {
                Transazione transazione(db);
                const int numero = db.valore(u"SELECT COALESCE(MAX(numero), 0) + 1 FROM protocollo"_s).toInt();
                db.esegui(u"INSERT INTO protocollo VALUES (?, ?)"_s, numero, programma);
                transazione.conferma();
            }
        }));
    }
    for (const auto &figlio : figli)
        QVERIFY(figlio->aspettaLaFine());

    Database db(file.percorso);
    const auto esito = db.primaRiga(u"SELECT COUNT(*), MIN(numero), MAX(numero) FROM protocollo"_s);
    QCOMPARE(esito->intero(0), programmi * numeri);
    QCOMPARE(esito->intero(1), 1);
    QCOMPARE(esito->intero(2), programmi * numeri); // none twice (it is the key), none missing
    QVERIFY(!db.esiste(u"SELECT 1 FROM protocollo GROUP BY programma HAVING COUNT(*) <> ?"_s, numeri));
}

void TestProcessi::chiMuoreAMetaNonLasciaNulla()
{
    const FileComune file;
    Figlio figlio([&file](const Figlio &io) {
        Database db(file.percorso);
        db.eseguiTutti(u"PRAGMA cache_size = 5"_s); // most of it is in the file before the end
        Transazione transazione(db);
        for (int numero = 1; numero <= 2000; ++numero) {
            db.esegui(u"INSERT INTO protocollo VALUES (?, 1)"_s, numero);
            db.esegui(u"INSERT INTO allegati VALUES (?, ?)"_s, numero, QString(500, u'x'));
        }
        io.fermati();
    });
    figlio.aspettaCheSiFermi();
    QVERIFY(QFileInfo(file.percorso).size() > 500000);
    figlio.uccidi();

    Database db(file.percorso);
    QVERIFY(!db.esiste(u"SELECT 1 FROM protocollo UNION ALL SELECT 1 FROM allegati"_s));
    QCOMPARE(db.valore(u"PRAGMA integrity_check"_s).toString(), u"ok"_s);
    db.esegui(u"INSERT INTO protocollo VALUES (1, 2)"_s); // nobody holds the file any more
}

// The other one has got in because somebody has deleted the file of the locks.
void TestProcessi::nessunoScriveTraLaCopiaELoScambio()
{
    const FileComune file;
    const QString compattato = file.cartella.filePath(u"nuovo.mdb"_s);
    Figlio altro([&](const Figlio &) {
        while (!QFileInfo::exists(compattato + u".pronto"_s))
            QThread::msleep(1);
        Database(file.percorso).esegui(u"INSERT INTO protocollo VALUES (1, 1)"_s);
    });
    FileDatabase::Fermo database(file.percorso);
    FileDatabase::compatta(file.percorso, compattato);
    scriviFile(compattato + u".pronto"_s, {});
    QTest::qWait(200); // he is waiting for the lock
    FileDatabase::sostituisci(database, compattato);
    const bool salvato = altro.aspettaLaFine();
    QCOMPARE(Database(file.percorso).esiste(u"SELECT 1 FROM protocollo"_s), salvato);
}

void TestProcessi::nullaSiSmontaSottoUnDriverCheAspetta()
{
    Figlio programma([](const Figlio &) {
        LineaOdbc(std::chrono::seconds(0)).affida([](QSqlDatabase &) { pause(); });
        ThreadLiberi::concludi(0);
        throw Errore(u"It goes on to unload the driver."_s);
    });
    QVERIFY(programma.aspettaLaFine());
}

PROVA(TestProcessi)
#include "test_processes.moc"
