/*
 * Exercises the database layer on real files: error numbers, nested transactions, readings, lost
 * writes, accents, values and ODBC. Several tests start from a small fixture with one person and
 * one quota, while those about two users open the same file through two connections, since what
 * one sees of the other's work is the point. Write failures are brought on by a DiscoPieno that
 * lasts for its scope, and the data are read again once it has gone.
 */
#include "platform/database/reading.h"
#include "support/full_disk.h"
#include "support/test_main.h"

#include <sqlite3.h>

class TestDatabase : public QObject
{
    Q_OBJECT

private slots:
    void ogniErroreHaIlSuoNumero();
    void transazioniUnaNellAltra();
    void unaLetturaFinisceAncheSeUnaTabellaDiLavoroELetta();
    void unaLetturaNonFermaNessuno();
    void unaScritturaPersaNonSiConferma();
    void unGiornalePersoNonLasciaMezzeModifiche();
    void moltoInUnaVolta();
    void confrontiConGliAccenti_data();
    void confrontiConGliAccenti();
    void cercaAllaLettera_data();
    void cercaAllaLettera();
    void valoriVannoETornano();
    void colonneCambiateSottoUnaQueryPronta();
    void unServerOdbc();
};

namespace {

struct Prova
{
    // Declared before the database, so that the folder exists when the file is created and is
    // removed only after the connection has closed.
    QTemporaryDir cartella;
    Database db{cartella.filePath(u"prova.mdb"_s), Database::CreaSeManca};

    Prova()
    {
        // NOCASE with UNIQUE makes Rossi a duplicate of ROSSI. The foreign key is deferred, so a
        // quota without its person is refused at the commit, which for a lone statement is its own
        // end; RESTRICT still acts at once.
        db.eseguiTutti(u"CREATE TABLE persone (id INTEGER PRIMARY KEY, cognome TEXT COLLATE NOCASE UNIQUE);"
                       "CREATE TABLE quote (id INTEGER PRIMARY KEY, persona INTEGER NOT NULL REFERENCES persone (id) "
                       "ON DELETE RESTRICT DEFERRABLE INITIALLY DEFERRED);"
                       "INSERT INTO persone VALUES (1, 'ROSSI'); INSERT INTO quote VALUES (1, 1)"_s);
    }
    // The number of the error that the statement meets, 0 without one.
    int errore(const QString &sql)
    {
        // Only an ErroreDatabase becomes a number; any other exception goes on to the caller.
        try {
            db.esegui(sql);
            return 0;
        } catch (const ErroreDatabase &errore) {
            return errore.numero();
        }
    }
    QString nomi()
    {
        QStringList nomi;
        for (const Riga &riga : db.righe(u"SELECT cognome FROM persone ORDER BY id"_s))
            nomi << riga.testo(0);
        return nomi.join(u' ');
    }
};

} // namespace

void TestDatabase::ogniErroreHaIlSuoNumero()
{
    Prova prova;
    // The first breaks the unique surname, the second the primary key, and both must give the same
    // number.
    QCOMPARE(prova.errore(u"INSERT INTO persone VALUES (2, 'Rossi')"_s), 3022);
    QCOMPARE(prova.errore(u"INSERT INTO persone VALUES (1, 'BIANCHI')"_s), 3022);
    // The two directions of the foreign key: a person still referred to cannot go, and a quota for
    // the unknown person 77 cannot come.
    QCOMPARE(prova.errore(u"DELETE FROM persone WHERE id = 1"_s), 3200);
    QCOMPARE(prova.errore(u"INSERT INTO quote VALUES (2, 77)"_s), 3200);
    // SQLite by itself reads a placeholder without a value as NULL and simply finds nothing, so
    // the layer has to raise this error.
    QCOMPARE(prova.errore(u"SELECT 1 FROM persone WHERE id = ?"_s), 3061);
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, prova.db.primaRiga(u"SELECT id FROM persone"_s)->testo(u"nome"));
    // Without CreaSeManca a missing file is an error and not a new empty database.
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, Database(prova.cartella.filePath(u"manca.mdb"_s)));

    Database altro(prova.db.percorso());
    // A short wait, so that the refusal expected below comes soon.
    altro.eseguiTutti(u"PRAGMA busy_timeout = 50"_s);
    // Opening the transaction must already take the right to write, before any statement, or the
    // one on altro would start as well.
    const Transazione scrive(prova.db);
    QVERIFY_THROWS_EXCEPTION(DatabaseOccupato, Transazione{altro});
}

void TestDatabase::transazioniUnaNellAltra()
{
    Prova prova;
    const QString inserisci = u"INSERT INTO persone VALUES (?, ?)"_s;
    {
        Transazione esterna(prova.db);
        prova.db.esegui(inserisci, 2, u"BIANCHI"_s);
        {
            // Leaves its scope without conferma: VERDI is undone, while BIANCHI, written earlier
            // in the same outer transaction, stays.
            Transazione persa(prova.db);
            prova.db.esegui(inserisci, 3, u"VERDI"_s);
        }
        // Still in scope when esterna is confirmed. Its destructor runs after that, and must find
        // nothing left to undo.
        Transazione tenuta(prova.db);
        prova.db.esegui(inserisci, 4, u"NERI"_s);
        tenuta.conferma();
        esterna.conferma();
    }
    QCOMPARE(prova.nomi(), u"ROSSI BIANCHI NERI"_s);
    {
        Transazione esterna(prova.db);
        Transazione interna(prova.db);
        prova.db.esegui(inserisci, 5, u"GALLO"_s);
        interna.conferma(); // counts only if the outer one does
    }
    QCOMPARE(prova.nomi(), u"ROSSI BIANCHI NERI"_s);
    // Undoing the outer transaction has to close it too, or later statements would pile up in it
    // unconfirmed.
    QVERIFY(!prova.db.inTransazione());
}

// Another program on the same workstation is reading her work tables.
void TestDatabase::unaLetturaFinisceAncheSeUnaTabellaDiLavoroELetta()
{
    const QTemporaryDir cartella;
    Database anna(cartella.filePath(u"a.db"_s), Database::CreaSeManca);
    anna.allega(u"locale"_s, cartella.filePath(u"locale.db"_s));
    anna.eseguiTutti(u"CREATE TABLE t (n INTEGER); CREATE TABLE locale.lavoro (n INTEGER)"_s);
    // Without a busy handler, a lock held by the other program is an error at once instead of a
    // wait.
    sqlite3_busy_handler(anna.maniglia(), nullptr, nullptr);
    Database programma(cartella.filePath(u"locale.db"_s));
    const Lettura sua(programma);
    // Run for its effect alone: SQLite locks a file when it is first read, so from here on sua
    // really holds locale.db.
    std::ignore = programma.esiste(u"SELECT 1 FROM lavoro"_s);
    {
        const Lettura insieme(anna);
        anna.esegui(u"INSERT INTO locale.lavoro SELECT COUNT(*) FROM t"_s);
    }
    // A third connection writes to the main file. It can only if insieme, on ending, let go of
    // that file although the work table was held by programma.
    Database(anna.percorso()).esegui(u"INSERT INTO t VALUES (1)"_s);
    QVERIFY(anna.esiste(u"SELECT 1 FROM t"_s));
}

void TestDatabase::unaLetturaNonFermaNessuno()
{
    const QTemporaryDir cartella;
    Database anna(cartella.filePath(u"a.db"_s), Database::CreaSeManca);
    anna.eseguiTutti(u"CREATE TABLE t (n INTEGER); INSERT INTO t VALUES (1); CREATE TEMP TABLE lavoro (n INTEGER)"_s);
    Database ugo(anna.percorso());
    // Asks the engine whether a reading is open on the main file; those on temporary tables do not
    // count.
    const auto legge = [&anna] { return sqlite3_txn_state(anna.maniglia(), "main") == SQLITE_TXN_READ; };
    {
        const Lettura insieme(anna);
        anna.esegui(u"INSERT INTO lavoro SELECT n FROM t"_s); // her own tables are no reason to let go
        QVERIFY(legge());
        // Writing to a shared table ends the reading: the row is confirmed at once, and ugo sees
        // the 2 while insieme is still in scope.
        anna.esegui(u"INSERT INTO t VALUES (2)"_s);
        QCOMPARE(ugo.valore(u"SELECT MAX(n) FROM t"_s).toInt(), 2);
        {
            Transazione transazione(anna);
            QCOMPARE(anna.valore(u"SELECT MAX(n) FROM t"_s).toInt(), 2);
            transazione.conferma();
        }
        // The transaction has taken its own reading with it, and insieme has not opened another.
        QVERIFY(!legge());
        const Lettura dentro(anna);
        QCOMPARE(anna.valore(u"SELECT MAX(n) FROM t"_s).toInt(), 2);
        QVERIFY(legge()); // from here on another one
        // An empty transaction must be able to start and end although dentro has a reading open.
        Transazione(anna).conferma();
    }
    {
        const Lettura insieme(anna);
        QCOMPARE(anna.valore(u"SELECT MAX(n) FROM t"_s).toInt(), 2);
        QVERIFY(legge());
        // A turn of the event loop, as when the user is asked something, must release the reading.
        // Then ugo can write, and the next query finds his 3 instead of the 2 seen before.
        QEventLoop domanda;
        QTimer::singleShot(1, &domanda, &QEventLoop::quit);
        domanda.exec();
        ugo.esegui(u"INSERT INTO t VALUES (3)"_s);
        QCOMPARE(anna.valore(u"SELECT MAX(n) FROM t"_s).toInt(), 3);
        // Once let go, the reading is not taken up again by the query just made.
        QVERIFY(!legge());
    }
}

// More than one operation on the file can carry, in both directions and back again.
// The last page that a large transaction wrote ahead reaches the disk only when another database is written to.
void TestDatabase::unaScritturaPersaNonSiConferma()
{
    Prova prova;
    Database altro(prova.cartella.filePath(u"altro.mdb"_s), Database::CreaSeManca);
    altro.eseguiTutti(u"CREATE TABLE note (testo TEXT)"_s);
    // Five pages of cache cannot hold 200 blobs of 15000 bytes, about 3 MB, so the transaction
    // must write to the file long before it is confirmed.
    prova.db.eseguiTutti(u"CREATE TABLE documenti (testo BLOB); PRAGMA cache_size = 5"_s);
    {
        Transazione grande(prova.db);
        prova.db.esegui(u"WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 200) "
                        "INSERT INTO documenti SELECT randomblob(15000) FROM n"_s);
        {
            // The limit is the size of prova.mdb at this moment, so a page due beyond its end
            // cannot be written. The file of altro is far smaller: its insert fails because it
            // sets that late write off.
            const DiscoPieno pieno{rlim_t(QFileInfo(prova.db.percorso()).size())};
            QVERIFY_THROWS_EXCEPTION(ErroreDatabase, altro.esegui(u"INSERT INTO note VALUES ('x')"_s));
        }
        // There is room again by now. The failure has to be remembered from before, or a
        // transaction with a page missing would be confirmed.
        QVERIFY_THROWS_EXCEPTION(ErroreDatabase, grande.conferma());
    }
    // A new connection has nothing in memory, so it sees what is really on the disk.
    Database riaperto(prova.db.percorso());
    QCOMPARE(riaperto.valore(u"PRAGMA integrity_check"_s).toString(), u"ok"_s);
    QCOMPARE(riaperto.valore(u"SELECT COUNT(*) FROM documenti"_s).toInt(), 0);
}

// What is undone is undone in the engine's memory too, or the next save would write it.
void TestDatabase::unGiornalePersoNonLasciaMezzeModifiche()
{
    Prova prova;
    prova.db.eseguiTutti(u"CREATE TABLE documenti (versione INTEGER, testo BLOB);"
                         "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 60) "
                         "INSERT INTO documenti SELECT 1, randomblob(15000) FROM n"_s);
    // Lists each version once: an update left halfway would read 1,2.
    const auto versioni = [&] {
        return prova.db.valore(u"SELECT group_concat(DISTINCT versione) FROM documenti"_s).toString();
    };
    {
        // Before changing a page SQLite copies the old one to the journal, and for 60 documents of
        // 15000 bytes 50000 bytes are soon used up, so the update stops halfway.
        const DiscoPieno pieno(50000);
        QVERIFY_THROWS_EXCEPTION(ErroreDatabase, prova.db.esegui(u"UPDATE documenti SET versione = 2"_s));
    }
    QCOMPARE(versioni(), u"1"_s);
    // With room on the disk again, a page left over from the failed update would now reach the
    // file.
    prova.db.esegui(u"UPDATE documenti SET versione = 3"_s);
    QCOMPARE(versioni(), u"3"_s);
}

void TestDatabase::moltoInUnaVolta()
{
    const QTemporaryDir cartella;
    Database anna(cartella.filePath(u"a.db"_s), Database::CreaSeManca);
    Database ugo(anna.percorso());
    // Rows 1 to 20000, each with a text of 400 characters, as hex writes two for every one of the
    // 200 bytes.
    const QString riempi = u"WITH RECURSIVE n(i) AS (VALUES (1) UNION ALL SELECT i + 1 FROM n WHERE i < 20000) "
                           "INSERT INTO t SELECT i, hex(randomblob(200)) FROM n"_s;
    // The numbers from 1 to 20000 add up to 20000 * 20001 / 2 = 200010000. Times 400 characters
    // this makes 80004000000 for each filling, more than 32 bits can hold.
    constexpr qint64 somma1 = 400 * 200010000LL;
    const auto somma = [](Database &db) { return db.valore(u"SELECT SUM(length(testo) * n) FROM t"_s).toLongLong(); };
    const auto sommaSparsa = [](Database &db) { // page after page, anywhere in the file
        // INDEXED BY makes the query fail rather than choose another plan, and the term on substr
        // repeats the indexed expression so that the index applies. It works only once sparsi has
        // been created, further down.
        return db.valore(u"SELECT SUM(length(testo) * n) FROM t INDEXED BY sparsi WHERE substr(testo, 1, 8) > ''"_s)
            .toLongLong();
    };
    anna.eseguiTutti(u"CREATE TABLE t (n INTEGER, testo TEXT); PRAGMA cache_size = 10"_s); // it must write halfway
    for (qint64 volte = 1; volte <= 2; ++volte) {
        Transazione transazione(anna);
        anna.esegui(riempi);
        QCOMPARE(somma(anna), volte * somma1);
        transazione.conferma();
        // In the second round ugo still has pages from the first in his cache, and must notice
        // that they are old.
        QCOMPARE(somma(ugo), volte * somma1);
    }
    {
        const Transazione annullata(anna);
        // Changes all 40000 rows and is never confirmed. With ten pages of cache many changes are
        // already in the file, so the undo must fetch the old pages back from the journal.
        anna.esegui(u"UPDATE t SET testo = 'altro', n = n + 1"_s);
    }
    anna.esegui(u"CREATE INDEX sparsi ON t (substr(testo, 1, 8))"_s);
    for (Database *db : {&anna, &ugo}) {
        QCOMPARE(sommaSparsa(*db), 2 * somma1);
        QCOMPARE(somma(*db), 2 * somma1);
        QCOMPARE(db->valore(u"PRAGMA integrity_check"_s).toString(), u"ok"_s);
    }
}

void TestDatabase::confrontiConGliAccenti_data()
{
    QTest::addColumn<QString>("espressione");
    QTest::addColumn<QString>("valore");
    // The ò is the point: the upper that SQLite brings along changes ASCII letters only.
    QTest::newRow("upper") << u"upper('Dal Bò, Niccolò')"_s << u"DAL BÒ, NICCOLÒ"_s;
    QTest::newRow("lower") << u"lower('FORLÌ È')"_s << u"forlì è"_s;
    QTest::newRow("upper null") << u"upper(NULL)"_s << QString();
    // The underscore must take Ì as one character, though UTF-8 writes it in two bytes.
    QTest::newRow("like accento") << u"'FORLÌ' LIKE 'forl_'"_s << u"1"_s;
    QTest::newRow("like maiuscole") << u"'forlì' LIKE '%LÌ'"_s << u"1"_s;
    QTest::newRow("like altra lettera") << u"'FORLI' LIKE 'FORLÌ'"_s << u"0"_s;
    // After the % the first a fits, but another a follows where b is wanted: the comparison has to
    // go back and try again from the second a.
    QTest::newRow("like ripresa") << u"'aab' LIKE '%ab'"_s << u"1"_s;
    QTest::newRow("like vuoto") << u"'' LIKE '%'"_s << u"1"_s;
}

void TestDatabase::confrontiConGliAccenti()
{
    QFETCH(QString, espressione);
    QFETCH(QString, valore);
    // The temporary fixture lives until the whole expression is done, so its file is there while
    // the query runs.
    QCOMPARE(Prova().db.valore(u"SELECT "_s + espressione).toString(), valore);
}

void TestDatabase::cercaAllaLettera_data()
{
    QTest::addColumn<QString>("cercato");
    QTest::addColumn<QString>("trovati");
    QTest::newRow("percento") << u"0%"_s << u"SCONTO 10%"_s;
    QTest::newRow("sottolineato") << u"A_B"_s << u"A_B"_s;
    QTest::newRow("apostrofo") << u"D'A"_s << u"D'AMICO"_s;
    QTest::newRow("virgolette") << u"\"X"_s << u"\"X\""_s;
    QTest::newRow("barra") << u"C\\"_s << u"C\\D"_s;
}

void TestDatabase::cercaAllaLettera()
{
    QFETCH(QString, cercato);
    QFETCH(QString, trovati);
    Prova prova;
    // The traps have their doubles: with % or _ read as a wildcard, 0% would also find 100 and A_B
    // also AXB. CD differs from C\D only by the bar.
    for (const QString &nome :
         {u"SCONTO 10%"_s, u"100"_s, u"A_B"_s, u"AXB"_s, u"D'AMICO"_s, u"\"X\""_s, u"C\\D"_s, u"CD"_s})
        prova.db.esegui(u"INSERT INTO persone (cognome) VALUES (?)"_s, nome);
    const Condizione condizione = contiene(u"cognome"_s, cercato);
    const auto righe = prova.db.tutte(u"SELECT cognome FROM persone WHERE "_s + condizione.testo, condizione.valori);
    QCOMPARE(int(righe.size()), 1);
    QCOMPARE(righe.front().testo(0), trovati);
}

void TestDatabase::valoriVannoETornano()
{
    Prova prova;
    // Columns without a type convert nothing, so each value is stored as the layer bound it.
    prova.db.eseguiTutti(u"CREATE TABLE valori (a, b, c, d, e, f, g)"_s);
    // A null QString must come back as NULL and the value after it as not NULL. The byte array
    // starts with a zero, and its size of 2 shows that it was not cut there.
    prova.db.esegui(u"INSERT INTO valori VALUES (?, ?, ?, ?, ?, ?, ?)"_s, QDate(2026, 2, 28), true,
                    Euro::daCentesimi(1250), 2.5, QString(), u""_s, QByteArray("\0\x01", 2));
    // Generic, so that the same checks serve a row met during a walk and the one that primaRiga
    // returns. Asking for C in capitals shows that the case of a column's name does not matter.
    const auto controlla = [](const auto &riga) {
        QCOMPARE(riga.data(u"a"), QDate(2026, 2, 28));
        QVERIFY(riga.vero(u"b"));
        QCOMPARE(riga.euro(u"C"), Euro::daCentesimi(1250));
        QCOMPARE(riga.testo(u"d"), u"2.5"_s);
        QVERIFY(riga.nullo(u"e") && !riga.nullo(u"f"));
        QCOMPARE(riga.valore(u"g").toByteArray().size(), 2);
    };
    for (const Riga &riga : prova.db.righe(u"SELECT * FROM valori"_s))
        controlla(riga);
    controlla(*prova.db.primaRiga(u"SELECT * FROM valori"_s));
}

void TestDatabase::colonneCambiateSottoUnaQueryPronta()
{
    Prova prova;
    const QString tutte = u"SELECT * FROM persone"_s;
    QVERIFY(!prova.db.primaRiga(tutte)->contiene(u"nome"));
    prova.db.esegui(u"ALTER TABLE persone ADD COLUMN nome TEXT DEFAULT 'ANNA'"_s);
    // The same text as before the change: a statement kept ready from the first run would know two
    // columns, and nome would not be found.
    QCOMPARE(prova.db.primaRiga(tutte)->testo(u"nome"), u"ANNA"_s);
}

// The servers of others are reached in the same words.
void TestDatabase::unServerOdbc()
{
    Prova prova;
    // SQLite's own ODBC driver on the fixture's file takes the place of a server; it has to be
    // installed where the test runs.
    const auto server = Database::odbc(u"DRIVER=SQLite3;Database="_s + prova.db.percorso());
    {
        Transazione annullata(*server);
        server->esegui(u"INSERT INTO persone VALUES (2, ?)"_s, u"BIANCHI"_s);
    }
    Transazione transazione(*server);
    server->esegui(u"INSERT INTO persone VALUES (3, ?)"_s, u"NERI"_s);
    transazione.conferma();
    // Rows 1 and 3: BIANCHI went with annullata.
    QCOMPARE(server->valore(u"SELECT COUNT(*) FROM persone WHERE id > ?"_s, 0).toInt(), 2);
    QCOMPARE(server->primaRiga(u"SELECT * FROM persone WHERE id = ?"_s, 3)->testo(u"COGNOME"), u"NERI"_s);
}

PROVA(TestDatabase)
#include "test_database.moc"
