#include "support/test_postgres.h"
#include "support/impatient_user.h"

#include "platform/database/unawaited.h"
#include "support/test_main.h"

#include <QTcpServer>

using namespace std::chrono_literals;

class TestPostgres : public QObject
{
    Q_OBJECT

private slots:
    void valoriComeNelRegistro();
    void transazioniERifiuti();
    void chiNonRispondeNonFermaIlProgramma();
    void chiTaceAMetaLavoroVieneLasciato_data();
    void chiTaceAMetaLavoroVieneLasciato();
    void righeAMigliaia();
    void unaScritturaNonAttesaNonPerdeIlSuoErrore();
};

void TestPostgres::valoriComeNelRegistro()
{
    const PostgresProva online(u"online"_s);
    Database &db = *online.db;
    const QDateTime adesso(QDate(2026, 3, 16), QTime(10, 30, 5));
    const Euro dovuto = Euro::daCentesimi(123405);
    db.inserisci(u"Anagrafica"_s, {{u"Cognome"_s, u"D'Alì €"_s}});
    const qint64 iscritto = db.ultimaChiave();
    db.inserisci(u"AnagraficaQuota"_s, {{u"IdAnagrafica"_s, iscritto},
                                        {u"DataScadenza"_s, adesso.date()},
                                        {u"InsData"_s, adesso},
                                        {u"ImportoDovuto"_s, QVariant::fromValue(dovuto)},
                                        {u"ImportoSaldato"_s, {}},
                                        {u"anno"_s, {}},
                                        {u"flgEliminata"_s, true}});
    QCOMPARE(db.aggiorna(u"AnagraficaQuota"_s, {{u"ImportoScoperto"_s, QVariant::fromValue(-dovuto)}},
                         {u"ImportoDovuto = ? AND flgEliminata = 1"_s, {QVariant::fromValue(dovuto)}}),
             1);

    const Record quota =
        *db.primaRiga(u"SELECT q.*, Cognome FROM AnagraficaQuota q JOIN Anagrafica USING (IdAnagrafica) "
                      "WHERE Cognome = ? AND DataScadenza <= ?"_s,
                      u"d'ALÌ €"_s, adesso.date());
    QCOMPARE(quota.testo(u"Cognome"), u"D'Alì €"_s);
    QCOMPARE(quota.reale(u"ImportoDovuto"), 1234.05); // as the server's own programs see it
    QVERIFY(quota.euro(u"ImportoScoperto") == -dovuto);
    QVERIFY(quota.nullo(u"ImportoSaldato") && quota.testo(u"anno").isEmpty() && quota.vero(u"flgEliminata"));
    QCOMPARE(quota.data(u"DataScadenza"), adesso.date());
    QCOMPARE(quota.testo(u"InsData"), u"2026-03-16 10:30:05"_s);
    Righe somma = db.righe(u"SELECT SUM(ImportoDovuto) FROM AnagraficaQuota"_s);
    QVERIFY(somma.avanti() && somma.riga().euro(0) == dovuto);
}

void TestPostgres::transazioniERifiuti()
{
    const PostgresProva nazionale(u"national"_s);
    const auto altra = Database::odbc(nazionale.connessione);
    const auto scrivi = [&](int versione) { nazionale.db->inserisci(u"Config"_s, {{u"NtfVers"_s, versione}}); };
    {
        const Transazione annullata(*nazionale.db);
        scrivi(13);
    }
    Transazione transazione(*nazionale.db);
    scrivi(14);
    QVERIFY(!altra->esiste(u"SELECT 1 FROM Config"_s));
    transazione.conferma();
    QCOMPARE(altra->valore(u"SELECT SUM(NtfVers) FROM Config"_s).toInt(), 14);
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, altra->inserisci(u"Config"_s, {{u"NtfVers"_s, u"molte"_s}}));

    try {
        Database::odbc(QString(nazionale.connessione).replace(u"Pwd="_s, u"Pwd=sbagliata"_s));
        QFAIL("entrato");
    } catch (const ErroreDatabase &errore) {
        QVERIFY(!errore.descrizione().contains(u"sbagliata"_s));
    }
}

void TestPostgres::chiNonRispondeNonFermaIlProgramma()
{
    QTcpServer muto;
    QVERIFY(muto.listen(QHostAddress::LocalHost));
    for (const QString &driver : {u"FreeTDS"_s, u"PostgreSQL Unicode"_s}) {
        const QString connessione =
            u"DRIVER={%1};Server=127.0.0.1;Port=%2;Database=x;Uid=x;CommLog=0"_s.arg(driver).arg(muto.serverPort());
        QElapsedTimer orologio;
        orologio.start();
        QVERIFY_THROWS_EXCEPTION(ErroreDatabase, Database::odbc(connessione, 2s));
        QVERIFY(orologio.elapsed() < 10000);
    }
}

void TestPostgres::chiTaceAMetaLavoroVieneLasciato_data()
{
    QTest::addColumn<bool>("dallUtente");
    QTest::newRow("allo scadere") << false;
    QTest::newRow("dall'utente") << true;
}

void TestPostgres::chiTaceAMetaLavoroVieneLasciato()
{
    QFETCH(bool, dallUtente);
    const PostgresProva nazionale(u"national"_s);
    Transazione ostacolo(*nazionale.db);
    nazionale.db->esegui(u"SELECT pg_advisory_xact_lock(1)"_s);
    {
        const auto altra = Database::odbc(nazionale.connessione, dallUtente ? 1h : 1s);
        Transazione interrotta(*altra);
        altra->inserisci(u"Config"_s, {{u"NtfVers"_s, 13}});
        std::optional<UtenteImpaziente> utente;
        if (dallUtente)
            utente.emplace();
        QVERIFY_THROWS_EXCEPTION(ErroreDatabase, altra->esegui(u"SELECT pg_advisory_xact_lock(1)"_s));
        QVERIFY_THROWS_EXCEPTION(ErroreDatabase, interrotta.conferma());
    }
    // When the server speaks again the link is closed, and nothing stays of the work.
    ostacolo.conferma();
    QTRY_VERIFY_WITH_TIMEOUT(!nazionale.db->esiste(u"SELECT 1 FROM pg_stat_activity WHERE datname = current_database() "
                                                   "AND pid <> pg_backend_pid()"_s),
                             30000);
    QVERIFY(!nazionale.db->esiste(u"SELECT 1 FROM Config"_s));
}

void TestPostgres::righeAMigliaia()
{
    const PostgresProva nazionale(u"national"_s);
    const QString sql = u"SELECT n FROM generate_series(1, CAST(? AS integer)) n"_s;
    for (const int quante : {1000, 1001}) {
        QCOMPARE(nazionale.db->valore(sql, quante).toInt(), 1); // leaves the others unread
        const std::vector<Record> righe = nazionale.db->tutte(sql, quante);
        QCOMPARE(std::ssize(righe), quante);
        QCOMPARE(righe.back().intero(u"n"), quante);
    }
}

void TestPostgres::unaScritturaNonAttesaNonPerdeIlSuoErrore()
{
    const PostgresProva nazionale(u"national"_s);
    Database &db = *nazionale.db;
    const auto scrivi = [&](const QString &versione) {
        eseguiSenzaAttesa(db, u"INSERT INTO Config (NtfVers) VALUES (CAST(? AS integer))"_s, versione);
    };
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, scrivi(u"x"_s));
    {
        Transazione guasta(db);
        for (const QString &versione : {u"1"_s, u"x"_s, u"2"_s})
            scrivi(versione);
        QVERIFY_THROWS_EXCEPTION(ErroreDatabase, db.esiste(u"SELECT 1"_s));
        QVERIFY_THROWS_EXCEPTION(ErroreDatabase, guasta.conferma());
    }
    Transazione buona(db);
    scrivi(u"3"_s);
    scrivi(u"4"_s);
    buona.conferma();
    QCOMPARE(Database::odbc(nazionale.connessione)->valore(u"SELECT SUM(NtfVers) FROM Config"_s).toInt(), 7);
}

PROVA(TestPostgres)
#include "test_postgres.moc"
