/*
 * Checks the local database that a program attaches beside the register. Work tables such as
 * tmp_rag belong to one running program and their file goes when it ends, while the 'coda' file,
 * here called posta, stays on disk while it holds rows. The tests open Altro objects on the
 * register of a RegistroProva: constructing one attaches the files and leaving its scope lets them
 * go, so braces and loops decide what is still open at a check.
 */
#include "core/local_database.h"
#include "platform/values/files.h"
#include "support/test_main.h"
#include "support/test_register.h"

#include <unistd.h>

class TestDatabaseLocale : public QObject
{
    Q_OBJECT

private slots:
    void dueProgrammiDiUnNome();
    void laPostaResta();
    void laPostaDanneggiataSiRifa();
    void laPostaDiPrimaSiRiprende();
    void nonDaUnaCartellaAltrui();

private:
    // A program of this desk on the same register.
    struct Altro
    {
        // Both folders are the one where prova keeps its own local file, so the two programs meet
        // there; diPrima stays empty unless a test offers an old file.
        explicit Altro(RegistroProva &prova, const QString &diPrima = {})
            : db(prova.db.percorso()), locale(db, RegistroProva::schema(), {dove(prova), dove(prova), diPrima})
        {
        }
        static QString dove(RegistroProva &prova)
        {
            return QFileInfo(DatabaseLocale::percorso(prova.db)).path() + u'/';
        }
        QString posta() { return db.valore(u"SELECT file FROM pragma_database_list WHERE name = 'coda'"_s).toString(); }

        // Must stay above locale: members are built in this order, locale takes db, and it is
        // destroyed before db.
        Database db;
        DatabaseLocale locale;
    };
};

void TestDatabaseLocale::dueProgrammiDiUnNome()
{
    RegistroProva prova;
    QString stampe;
    {
        Altro altro(prova);
        stampe = DatabaseLocale::percorso(altro.db);
        QVERIFY(stampe != DatabaseLocale::percorso(prova.db) && QFileInfo::exists(stampe));
        // The same row goes in once per program; a shared table would count 2 below.
        for (Database *db : {&prova.db, &altro.db})
            db->esegui(u"INSERT INTO tmp_rag (UserName, cd_matr) VALUES ('BANCO', 7)"_s);
        QCOMPARE(prova.db.valore(u"SELECT COUNT(*) FROM tmp_rag"_s).toInt(), 1);
    }
    QVERIFY(!QFileInfo::exists(stampe));
    // The main prefix names the register itself, so the rows must have stayed out of it.
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM main.tmp_rag"_s));
}

void TestDatabaseLocale::laPostaResta()
{
    RegistroProva prova;
    QString posta;
    // Round 0 finds no row and leaves one; round 1 finds it and deletes it, after which the file
    // must go. lavoro is created in both rounds without IF NOT EXISTS, which works because locale
    // starts afresh.
    for (const int trovati : {0, 1}) {
        Altro altro(prova);
        posta = altro.posta();
        altro.db.eseguiTutti(u"CREATE TABLE IF NOT EXISTS coda.tmpMailFax (n); CREATE TABLE locale.lavoro (n)"_s);
        QCOMPARE(altro.db.valore(u"SELECT COUNT(*) FROM tmpMailFax"_s).toInt(), trovati);
        altro.db.esegui(trovati == 0 ? u"INSERT INTO tmpMailFax VALUES (1)"_s : u"DELETE FROM tmpMailFax"_s);
    }
    QVERIFY(!QFileInfo::exists(posta));
}

void TestDatabaseLocale::laPostaDanneggiataSiRifa()
{
    RegistroProva prova;
    const QString posta = Altro(prova).posta();
    QVERIFY(!Altro(prova).locale.postaPerduta());
    // First a text without any SQLite header, then one that begins like the header and goes on
    // with x.
    for (const QByteArray &rovinato :
         {"Gentile collega,\n"_ba.repeated(100), "SQLite format 3"_ba + QByteArray(9000, 'x')}) {
        scriviFile(posta, rovinato);
        Altro altro(prova);
        QCOMPARE(altro.posta(), posta);
        QVERIFY(altro.locale.postaPerduta());
        altro.db.esegui(u"CREATE TABLE coda.tmpMailFax (n)"_s);
    }
}

void TestDatabaseLocale::laPostaDiPrimaSiRiprende()
{
    RegistroProva prova;
    const QString diPrima = Altro::dove(prova) + u"LocalTESSAVORNE.mdb"_s;
    // The unnamed Database closes at the end of this statement, before Altro takes the file over.
    Database(diPrima, Database::CreaSeManca)
        .eseguiTutti(u"CREATE TABLE VekLocal (n); CREATE TABLE tmpMailFax (n); INSERT INTO tmpMailFax VALUES (1)"_s);
    Altro altro(prova, diPrima);
    QVERIFY(altro.db.esiste(u"SELECT 1 FROM tmpMailFax"_s));
    QVERIFY(!altro.db.esisteTabella(u"VekLocal"_s));
    QVERIFY(!QFileInfo::exists(diPrima));
}

void TestDatabaseLocale::nonDaUnaCartellaAltrui()
{
    if (::getuid() != 0)
        QSKIP("Only the administrator can give a folder away.");
    RegistroProva prova;
    const QTemporaryDir altrui;
    const QString diPrima = altrui.filePath(u"LocalTESSAVORNE.mdb"_s);
    Database(diPrima, Database::CreaSeManca).eseguiTutti(u"CREATE TABLE tmpMailFax (n)"_s);
    // The folder now belongs to another user id, so the old file in it must be neither read in nor
    // removed.
    QCOMPARE(::chown(QFile::encodeName(altrui.path()).constData(), 65534, 65534), 0);
    Altro altro(prova, diPrima);
    QVERIFY(!altro.db.esisteTabella(u"tmpMailFax"_s));
    QVERIFY(QFileInfo::exists(diPrima));
}

PROVA(TestDatabaseLocale)
#include "test_local_database.moc"
