#include "fees/common/due_creation.h"
#include "fees/common/tying.h"
#include "support/test_main.h"
#include "support/test_register.h"

using namespace Quote;

class TestDovute : public QObject
{
    Q_OBJECT

private slots:
    void creazione_data();
    void creazione();
    void nessunaPagataSenzaVersamento();
    void pagataInParte();
    void ricalcolo();
    void ultimoCentesimo();
    void abbinamento_data();
    void abbinamento();
    void inTempo_data();
    void inTempo();
};

namespace {

Dovuta diCento(int cdMatr)
{
    return {.cdMatr = cdMatr,
            .anno = 2024,
            .importo = Euro::daCentesimi(10000),
            .scadenza = {2024, 3, 31},
            .creazione = {2024, 2, 1},
            .tipoPagamento = u"4"_s,
            .tipoVersamento = u"C1"_s,
            .travasata = true};
}

QString stato(Database &db)
{
    return db
        .valore(u"SELECT printf('%s|%d|%d|%s', cd_status, quota_pagataEuro, link_manuale, data_pagamento) "
                "FROM quote_dovute"_s)
        .toString();
}

} // namespace

void TestDovute::creazione_data()
{
    QTest::addColumn<QString>("caso");
    QTest::addColumn<QDate>("giorno");
    QTest::addColumn<QString>("dovuta");
    QTest::addColumn<QString>("versamento");
    QTest::newRow("open") << u"aperta"_s << QDate() << u"0|0|0|"_s << QString();
    QTest::newRow("zero") << u"zero"_s << QDate() << u"4|10000|0|2024-02-01"_s << QString();
    QTest::newRow("paid, with a flow") << u"flusso"_s << QDate(2024, 3, 5) << u"4|10000|1|2024-03-05"_s
                                       << u"2024-03-05|10000|10000|C1|42|1|CQ-20240305"_s;
    QTest::newRow("paid, no day") << u"pagata"_s << QDate() << u"4|10000|1|2024-02-01"_s
                                  << u"2024-02-01|10000|10000|C1|42|1|"_s;
}

void TestDovute::creazione()
{
    QFETCH(QString, caso);
    QFETCH(QDate, giorno);
    RegistroProva prova;
    const Dovuta dovuta = diCento(prova.iscritto(u"ROSSI"_s, u"ANNA"_s));
    const qint64 chiave = caso == u"aperta" ? CreaQuota(prova.sessione, dovuta)
                          : caso == u"zero" ? CreaQuotaAZero(prova.db, dovuta)
                                            : CreaQuotaPagata(prova.db, dovuta, {giorno, {}, 42, caso == u"flusso"});
    QTEST(stato(prova.db), "dovuta");
    QTEST(prova.db
              .valore(u"SELECT printf('%s|%d|%d|%s|%d|%d|%s', dt_versamento, ip_incassatoEuro, ip_versatoEuro, "
                      "cd_tip_versamento, nr_ricevuta, fl_travaso, ds_supporto_mav) FROM quote_pagate "
                      "WHERE link_dovuto = ? AND cd_ann_comp = '2024'"_s,
                      chiave)
              .toString(),
          "versamento");
    QCOMPARE(prova.db.valore(u"SELECT fl_web FROM ragioniere"_s).toBool(), caso == u"aperta");
}

void TestDovute::nessunaPagataSenzaVersamento()
{
    RegistroProva prova;
    prova.db.eseguiTutti(u"CREATE TRIGGER guasto BEFORE INSERT ON quote_pagate BEGIN SELECT RAISE(ABORT, 'no'); END"_s);
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, CreaQuotaPagata(prova.db, diCento(1), {}));
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM quote_dovute"_s));
}

// Only what has not been paid in before is written.
void TestDovute::pagataInParte()
{
    RegistroProva prova;
    inserisci(prova.db,
              Versamento{.cdMatr = 1, .anno = 2024, .data = {2024, 1, 9}, .incassato = Euro::daCentesimi(3000)});
    CreaQuotaPagata(prova.db, diCento(1), {});
    QCOMPARE(stato(prova.db), u"4|10000|1|2024-02-01"_s);
    QCOMPARE(prova.db.valore(u"SELECT group_concat(ip_versatoEuro) FROM quote_pagate"_s).toString(), u"3000,7000"_s);
}

void TestDovute::ricalcolo()
{
    RegistroProva prova;
    const qint64 dovuta = inserisci(prova.db, diCento(1));
    const auto versa = [&](QDate giorno, int incassato, int aggio) {
        inserisci(prova.db, Versamento{.cdMatr = 1,
                                       .anno = 2024,
                                       .dovuta = dovuta,
                                       .data = giorno,
                                       .incassato = Euro::daCentesimi(incassato),
                                       .aggio = Euro::daCentesimi(aggio)});
        RicalcolaDovuto(prova.db, dovuta);
    };
    versa({2024, 5, 2}, 6000, 0);
    QCOMPARE(stato(prova.db), u"0|6000|1|2024-05-02"_s);
    versa({2024, 4, 1}, 3900, 100);
    QCOMPARE(stato(prova.db), u"4|10000|1|2024-05-02"_s);
    segnaPagata(prova.db, dovuta, Euro::daCentesimi(9000), {2024, 5, 2});
    QCOMPARE(stato(prova.db), u"0|9000|1|2024-05-02"_s);
    prova.db.esegui(u"DELETE FROM quote_pagate"_s);
    RicalcolaDovuto(prova.db, dovuta);
    QCOMPARE(stato(prova.db), u"0|0|0|"_s);
}

void TestDovute::ultimoCentesimo()
{
    RegistroProva prova;
    inserisci(prova.db, diCento(1));
    prova.db.esegui(u"UPDATE quote_dovute SET quota_pagataEuro = 8999, ip_abbuonoEuro = 1000"_s);
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM quote_dovute WHERE "_s + sqlAperta));
    QCOMPARE(residuo(*prova.db.primaRiga(u"SELECT * FROM quote_dovute"_s)), Euro::daCentesimi(1));
}

void TestDovute::abbinamento_data()
{
    QTest::addColumn<QList<int>>("dovute"); // euro of each instalment
    QTest::addColumn<QString>("versamenti"); // due and euro
    QTest::addColumn<QString>("attesi");
    const auto caso = [](const char *nome, const QList<int> &dovute, const QString &versamenti, const QString &attesi) {
        QTest::newRow(nome) << dovute << versamenti << attesi;
    };
    caso("paid before they were due", {100, 100}, u"0|100 0|100"_s, u"1|100 2|100"_s);
    caso("both in one", {100, 100}, u"0|200"_s, u"1|100 2|100"_s);
    caso("both on the first", {100, 100}, u"1|200"_s, u"1|100 2|100"_s);
    caso("twice on the first", {100, 100}, u"1|100 1|100"_s, u"1|100 2|100"_s);
    caso("that of the same amount", {60, 40}, u"0|40"_s, u"2|40"_s);
    caso("more than all", {100, 50}, u"0|230"_s, u"1|100 2|50 0|80"_s);
    caso("meant for the second, before what was paid for none", {100, 100}, u"0|100 2|100"_s, u"1|100 2|100"_s);
    caso("enough for an earlier one", {40, 100}, u"0|100"_s, u"1|40 2|60"_s);
    caso("just what is open", {100, 100}, u"2|30 0|70"_s, u"2|30 2|70"_s);
    caso("given back", {100, 100}, u"0|100 0|100 0|-50"_s, u"1|100 2|50 0|-50 0|50"_s);
    caso("less than one", {100, 50}, u"0|30 0|20"_s, u"1|30 1|20"_s);
    caso("of a due that is gone", {100}, u"9|70"_s, u"1|70"_s);
    caso("nothing open", {100}, u"1|100 0|70"_s, u"1|100 0|70"_s);
    caso("no due", {}, u"0|70"_s, u"0|70"_s);
}

void TestDovute::abbinamento()
{
    QFETCH(QList<int>, dovute);
    QFETCH(QString, versamenti);
    RegistroProva prova;
    int rata = 0;
    for (const int euro : dovute) {
        Dovuta dovuta = diCento(1);
        dovuta.importo = Euro::daCentesimi(euro * 100);
        dovuta.rata = ++rata;
        inserisci(prova.db, dovuta);
    }
    for (const QString &uno : versamenti.split(u' ')) {
        const qint64 dovuta = uno.section(u'|', 0, 0).toLongLong();
        inserisci(prova.db, Versamento{.cdMatr = 1,
                                       .anno = 2024,
                                       .dovuta = dovuta,
                                       .data = {2024, 2, 1},
                                       .incassato = Euro::daCentesimi(uno.section(u'|', 1).toInt() * 100),
                                       .ricevuta = 7});
        RicalcolaDovuto(prova.db, dovuta);
    }
    abbinaVersamenti(prova.db, u"C", 2024, {1, 2});
    QStringList trovati;
    for (const Record &riga : prova.db.tutte(u"SELECT link_dovuto, ip_versatoEuro / 100 FROM quote_pagate "
                                             "WHERE dt_versamento = '2024-02-01' AND nr_ricevuta = 7"_s))
        trovati << riga.testo(0) + u'|' + riga.testo(1);
    QTEST(trovati.join(u' '), "attesi");
    QVERIFY(
        !prova.db.esiste(u"SELECT 1 FROM quote_dovute d WHERE quota_pagataEuro <> (SELECT "
                         "COALESCE(SUM(ip_versatoEuro), 0) FROM quote_pagate WHERE link_dovuto = d.progressivo)"_s));
}

void TestDovute::inTempo_data()
{
    QTest::addColumn<QString>("versamenti"); // of 100 each: the due that it was meant for and the day
    QTest::addColumn<QString>("attesi"); // when the dues by 31 March and 30 June were paid
    const auto caso = [](const char *nome, const QString &versamenti, const QString &attesi) {
        QTest::newRow(nome) << versamenti << attesi;
    };
    caso("the second, and late the first", u"2|04-20 1|07-20"_s, u"07-20 04-20"_s);
    caso("the second alone", u"2|03-20"_s, u"- 03-20"_s);
    caso("too late for what was paid in time", u"1|05-10 0|03-20"_s, u"03-20 05-10"_s);
    caso("each in time, but for the other", u"1|06-25 2|03-20"_s, u"03-20 06-25"_s);
    caso("three times", u"1|05-10 2|06-20 0|03-20"_s, u"03-20 06-20"_s);
    caso("twice the first", u"1|03-20 1|03-20"_s, u"03-20 03-20"_s);
}

// Who has paid in time is never late, whatever was meant for what, and however many payments come in one file.
void TestDovute::inTempo()
{
    QFETCH(QString, versamenti);
    const QStringList tutti = versamenti.split(u' ');
    for (qsizetype daSoli = 0; daSoli <= tutti.size(); ++daSoli) {
        RegistroProva prova;
        Dovuta dovuta = diCento(1);
        inserisci(prova.db, dovuta);
        dovuta.scadenza = {2024, 6, 30};
        inserisci(prova.db, dovuta);
        std::vector<Versamento> file;
        for (const QString &uno : tutti) {
            file.push_back({.cdMatr = 1,
                            .anno = 2024,
                            .dovuta = uno.section(u'|', 0, 0).toLongLong(),
                            .data = QDate::fromString(u"2024-"_s + uno.section(u'|', 1), Qt::ISODate),
                            .incassato = dovuta.importo});
            if (std::ssize(file) <= daSoli) {
                inserisci(prova.db, file.back());
                abbinaVersamenti(prova.db, u"C", 2024, {1});
            }
        }
        file.erase(file.begin(), file.begin() + daSoli);
        PagamentiInsieme insieme(prova.db);
        for (const Versamento &versamento : file)
            insieme.aggiungi(versamento, versamento.dovuta != 0);
        insieme.cercaAltri();
        for (const Versamento &versamento : file)
            inserisci(prova.db, versamento);
        insieme.abbina();
        QTEST(prova.db
                  .valore(u"SELECT group_concat(COALESCE(substr(data_pagamento, 6), '-'), ' ') FROM (SELECT * FROM "
                          "quote_dovute ORDER BY progressivo)"_s)
                  .toString(),
              "attesi");
    }
}

PROVA(TestDovute)
#include "test_dues.moc"
