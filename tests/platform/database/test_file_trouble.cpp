/*
 * Brings about real failures below the database layer, then checks the words or the exception that
 * come out and what the data look like afterwards. Limits on pages, file size and memory, and
 * files removed or overwritten, cause the trouble; for the commit itself, system calls of SQLite's
 * unix VFS are replaced. The memory limit and the replaced calls hold for the whole process, so
 * scope guards put them back even when a failed check leaves a test early.
 */
#include "platform/database/database_file.h"
#include "support/full_disk.h"
#include "support/test_main.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

// The user is told what happened to the file, in words without SQL.
class TestGuasti : public QObject
{
    Q_OBJECT

private slots:
    void discoPienoEFileSparito();
    void ilFileDiCuiSiTratta();
    void laCopiaNonCiSta();
    void senzaMemoriaNonSiScriveVuoto();
    void laConfermaAspettaIlDisco();
    void laRispostaPersa_data();
    void laRispostaPersa();
};

void TestGuasti::discoPienoEFileSparito()
{
    const QTemporaryDir cartella;
    Database db(cartella.filePath(u"Kestrova.mdb"_s), Database::CreaSeManca);
    // With three pages at most, the long text below gets SQLite's error for a full disk without
    // any disk being full.
    db.eseguiTutti(u"CREATE TABLE note (testo TEXT); PRAGMA max_page_count = 3"_s);
    const auto scrivi = [&db](int lunghezza) {
        try {
            db.esegui(u"INSERT INTO note VALUES (?)"_s, QString(lunghezza, u'x'));
            return QString();
        } catch (const ErroreDatabase &errore) {
            return errore.descrizione();
        }
    };
    const QString pieno = scrivi(100000);
    QVERIFY2(pieno.contains(u"Liberare spazio"_s) && !pieno.contains(u"INSERT"_s), qPrintable(pieno));
    // Unix lets an open file be removed, and writes to it would still succeed. The next insert has
    // to notice that the name is gone, or the data would vanish with the connection.
    QFile::remove(db.percorso());
    QVERIFY2(scrivi(1).contains(u"Kestrova.mdb è stato spostato"_s), qPrintable(scrivi(1)));
}

// A query joins the register with the file of the prints: who reads that the register is damaged restores a backup.
void TestGuasti::ilFileDiCuiSiTratta()
{
    const QTemporaryDir cartella;
    const QString stampe = cartella.filePath(u"Stampe.mdb"_s);
    Database db(cartella.filePath(u"Kestrova.mdb"_s), Database::CreaSeManca);
    db.eseguiTutti(u"CREATE TABLE note (testo TEXT)"_s);
    db.allega(u"locale"_s, stampe);
    db.eseguiTutti(u"CREATE TABLE locale.lavoro (testo TEXT)"_s);
    // Empty when the statement goes through, otherwise the description for the user.
    const auto errore = [&db](const QString &sql) {
        try {
            db.esegui(sql);
            return QString();
        } catch (const ErroreDatabase &errore) {
            return errore.descrizione();
        }
    };
    // Zero bytes in hex give 200000 characters, twice the limit set below, so neither file can
    // take the row.
    const QString scrivi = u"INSERT INTO %1 VALUES (hex(zeroblob(100000)))"_s;
    {
        const DiscoPieno pieno(100'000);
        QVERIFY2(errore(scrivi.arg(u"lavoro"_s)).contains(u"Stampe.mdb non risponde"_s),
                 qPrintable(errore(scrivi.arg(u"lavoro"_s))));
        QVERIFY(errore(scrivi.arg(u"note"_s)).contains(u"Kestrova.mdb non risponde"_s));
    }
    // The limit has gone, and the same statement must succeed on the same connection. It also
    // stores the long text that is spoiled next.
    QCOMPARE(errore(scrivi.arg(u"lavoro"_s)), QString());
    // Detached first, so that nothing of the file stays in memory and the damage is met when it is
    // read again.
    db.stacca(u"locale"_s);
    {
        QFile file(stampe);
        // Leaves the first 16384 bytes alone: the file can still be attached, and only reading the
        // long text meets the damage.
        QVERIFY(file.open(QIODevice::ReadWrite) && file.seek(16384) && file.write(QByteArray(16384, 'x')) > 0);
    }
    db.allega(u"locale"_s, stampe);
    const QString rovinato = errore(u"INSERT INTO note SELECT testo FROM lavoro"_s);
    // The statement reads one file and writes the other; the message must name the one that was
    // read.
    QVERIFY2(rovinato.contains(u"Stampe.mdb è danneggiato"_s) && !rovinato.contains(u"copia"_s), qPrintable(rovinato));
    QFile::remove(stampe);
    QVERIFY(errore(scrivi.arg(u"lavoro"_s)).contains(u"Stampe.mdb è stato spostato"_s));
}

void TestGuasti::laCopiaNonCiSta()
{
    const QTemporaryDir cartella;
    Database db(cartella.filePath(u"Kestrova.mdb"_s), Database::CreaSeManca);
    db.eseguiTutti(u"CREATE TABLE note (testo TEXT); INSERT INTO note VALUES (hex(zeroblob(100000)))"_s);
    // The note alone takes 200000 bytes in the copy, four times what is allowed here.
    const DiscoPieno pieno(50'000);
    try {
        FileDatabase::copiaInUso(db, cartella.filePath(u"copia.mdb"_s));
        QFAIL("half a copy");
    } catch (const Errore &errore) {
        // EFBIG is the system's error for a write beyond the file size limit. The message must end
        // with the reason given by the system, not with a general one.
        QVERIFY2(QString::fromUtf8(errore.what()).endsWith(qt_error_string(EFBIG)), errore.what());
    }
}

void TestGuasti::senzaMemoriaNonSiScriveVuoto()
{
    Database db(u":memory:"_s, Database::CreaSeManca);
    db.eseguiTutti(u"CREATE TABLE note (testo TEXT)"_s);
    const QString lungo(20'000'000, u'x');
    // Ten million bytes above what is in use: enough to run a statement, too little for another
    // copy of the 20 million characters. It is worked out anew at each call, because the use
    // changes in between.
    const auto poca = [] { return sqlite3_hard_heap_limit64(sqlite3_memory_used() + 10'000'000); };
    const auto torna = qScopeGuard([] { sqlite3_hard_heap_limit64(0); });
    poca();
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, db.esegui(u"INSERT INTO note VALUES (?)"_s, lungo));
    sqlite3_hard_heap_limit64(0);
    // The failed insert must not leave a row without its text.
    QVERIFY(!db.esiste(u"SELECT 1 FROM note"_s));
    db.esegui(u"INSERT INTO note VALUES (?)"_s, lungo);
    poca();
    // Reading needs memory as well. SQLite's column functions answer NULL when it runs out, which
    // must not pass for an empty note.
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, db.valore(u"SELECT testo FROM note"_s));
}

namespace {

// What the share does with a journal that is to be deleted, before it answers with an error.
using Condivisa = void (*)(const char *giornale);
// A global, because SQLite accepts plain function pointers and these cannot carry a captured
// choice.
Condivisa condivisa;

// Takes the place of unlink: it does what condivisa says, then reports an I/O error in every case.
// SQLite is told the same each time, and only the state of the files differs.
int eliminaSenzaRisposta(const char *file)
{
    condivisa(file);
    errno = EIO;
    return -1;
}

void elimina(const char *giornale)
{
    ::unlink(giornale);
}

void nulla(const char *) { }

// The line was down for so long that another workstation has come in.
void eliminaEPassaAdAltri(const char *giornale)
{
    ::unlink(giornale);
    // Taking off the eight characters of "-journal" leaves the path of the database.
    const int file = ::open(QByteArray(giornale).chopped(8).constData(), O_WRONLY);
    // Four bytes in the head of the file change, as a sign of another writer. The rows are
    // untouched and can still be counted.
    std::ignore = ::pwrite(file, "altr", 4, 68);
    ::close(file);
}

} // namespace

// Else a power cut brings the journal back, and with it the register as it was before a payment.
void TestGuasti::laConfermaAspettaIlDisco()
{
    const QTemporaryDir cartella;
    Database db(cartella.filePath(u"Kestrova.mdb"_s), Database::CreaSeManca);
    db.eseguiTutti(u"CREATE TABLE versamenti (numero INTEGER)"_s);
    sqlite3_vfs *sistema = sqlite3_vfs_find("unix");
    // Static, because the lambdas below become plain function pointers and can capture nothing.
    static sqlite3_syscall_ptr apriCartella;
    static QByteArray passi;
    apriCartella = sistema->xGetSystemCall(sistema, "openDirectory");
    passi.clear();
    // A null name gives all the replaced calls back their defaults.
    const auto rimetti = qScopeGuard([sistema] { sistema->xSetSystemCall(sistema, nullptr, nullptr); });
    using Elimina = int (*)(const char *);
    const Elimina elimina = [](const char *file) {
        passi += "tolto ";
        return ::unlink(file);
    };
    using Apri = int (*)(const char *, int *);
    const Apri apri = [](const char *file, int *aperta) {
        passi += "cartella ";
        return reinterpret_cast<Apri>(apriCartella)(file, aperta);
    };
    sistema->xSetSystemCall(sistema, "unlink", reinterpret_cast<sqlite3_syscall_ptr>(elimina));
    sistema->xSetSystemCall(sistema, "openDirectory", reinterpret_cast<sqlite3_syscall_ptr>(apri));
    db.esegui(u"INSERT INTO versamenti VALUES (1)"_s);
    // SQLite opens the folder after removing the journal in order to sync it, and only this makes
    // the removal last. Just the end is compared, since the folder may have been opened earlier
    // too.
    QVERIFY2(passi.endsWith("tolto cartella "), passi);
}

void TestGuasti::laRispostaPersa_data()
{
    QTest::addColumn<Condivisa>("fa");
    QTest::addColumn<bool>("riuscita");
    QTest::addColumn<int>("salvate");
    // The journal is gone and nobody else has written: the transaction has landed, and conferma
    // must succeed in spite of the error.
    QTest::newRow("eseguito") << Condivisa(elimina) << true << 2;
    // The journal is still there and undoes the insert, so only payment 1 remains.
    QTest::newRow("non eseguito") << Condivisa(nulla) << false << 1;
    // It landed here too, hence the 2, but the file has changed since, so nothing certain can be
    // said and the exception must come.
    QTest::newRow("di altri") << Condivisa(eliminaEPassaAdAltri) << false << 2;
}

// A transaction lands when its journal goes. Who is told "try again" when it has would write it twice.
void TestGuasti::laRispostaPersa()
{
    QFETCH(Condivisa, fa);
    QFETCH(bool, riuscita);
    const QTemporaryDir cartella;
    Database db(cartella.filePath(u"Kestrova.mdb"_s), Database::CreaSeManca);
    db.eseguiTutti(u"CREATE TABLE versamenti (numero INTEGER PRIMARY KEY); INSERT INTO versamenti VALUES (1);"
                   "CREATE TEMP TABLE scelti (numero INTEGER)"_s);
    sqlite3_vfs *sistema = sqlite3_vfs_find("unix");
    const auto rimetti = qScopeGuard([sistema] { sistema->xSetSystemCall(sistema, "unlink", nullptr); });
    const auto versa = [&] {
        Transazione transazione(db);
        db.eseguiTutti(u"INSERT INTO versamenti VALUES (2); INSERT INTO scelti VALUES (2)"_s);
        condivisa = fa;
        // Replaced only now, after the inserts, so that it is the commit that meets the error.
        sistema->xSetSystemCall(sistema, "unlink", reinterpret_cast<sqlite3_syscall_ptr>(eliminaSenzaRisposta));
        transazione.conferma();
    };
    if (riuscita)
        versa();
    else
        QVERIFY_THROWS_EXCEPTION(EsitoIncerto, versa());
    // Needed before counting: a journal left behind is rolled back and removed by the next
    // reading.
    sistema->xSetSystemCall(sistema, "unlink", nullptr);
    QTEST(db.valore(u"SELECT COUNT(*) FROM versamenti"_s).toInt(), "salvate");
    // The temporary table follows what the caller was told: it keeps its row on success and loses
    // it with the exception, even where the payment itself was saved.
    QCOMPARE(db.valore(u"SELECT COUNT(*) FROM scelti"_s).toInt(), int(riuscita));
}

PROVA(TestGuasti)
#include "test_file_trouble.moc"
