#include "core/local_database.h"
#include "prints/data/print_data.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestDatiStampa : public QObject
{
    Q_OBJECT

private slots:
    void queryETabelle();
    void rifattoDopoUnAggiornamento();
    void dueProgrammi();
};

void TestDatiStampa::queryETabelle()
{
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.iscritto(u"BIANCHI"_s, u"UGO"_s);

    Stampe::CreaLocalQueryDef(prova.db, u"SELECT cd_matr, ds_cognome, 0 AS ProgressivoStampa FROM ragioniere"_s,
                              u"qStampa"_s);
    prova.iscritto(u"VERDI"_s, u"UGO"_s);
    QCOMPARE(prova.db.valore(u"SELECT COUNT(*) FROM qStampa"_s).toInt(), 3);
    // The table takes the query's place and keeps its rows of now, whatever the register has under its name.
    Stampe::CreaLocalTabella(prova.db,
                             {u"SELECT ds_cognome, 0 AS ProgressivoStampa FROM ragioniere WHERE ds_nome = ? "
                              "ORDER BY ds_cognome"_s,
                              {u"ugo"_s}},
                             u"qStampa"_s);
    Stampe::rinumera(prova.db, u"qStampa"_s);
    prova.iscritto(u"NERI"_s, u"UGO"_s);
    QCOMPARE(prova.db.valore(u"SELECT group_concat(ProgressivoStampa || ds_cognome) FROM qStampa"_s).toString(),
             u"1BIANCHI,2VERDI"_s);
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM main.sqlite_master WHERE name = 'qStampa'"_s));

    for (int volta = 0; volta < 2; ++volta) { // empty every time
        Stampe::creaTabella(prova.sessione, u"ProtGG"_s);
        prova.db.inserisci(u"ProtGG"_s, {{u"flag"_s, u"P"_s}, {u"id_prot"_s, 12}});
    }
    Database altro(DatabaseLocale::percorso(prova.db), Database::SolaLettura);
    QCOMPARE(altro.valore(u"SELECT COUNT(*) FROM ProtGG WHERE flag = 'p'"_s).toInt(), 1);
}

void TestDatiStampa::rifattoDopoUnAggiornamento()
{
    RegistroProva prova;
    const QTemporaryDir cartella;
    int aperture = 0;
    const auto riapri = [&](bool conTabella) {
        Database db(prova.db.percorso());
        const DatabaseLocale locale(db, u"TESSAVORNE"_s, cartella.path());
        QCOMPARE(db.esisteTabella(u"lavoro"_s), conTabella);
        db.esegui(u"CREATE TABLE IF NOT EXISTS locale.lavoro (n)"_s);
        db.esegui(u"CREATE TABLE IF NOT EXISTS locale.tmpMailFaxProva (n)"_s); // mail that waits
        db.esegui(u"INSERT INTO locale.tmpMailFaxProva VALUES (1)"_s);
        QCOMPARE(db.valore(u"SELECT COUNT(*) FROM locale.tmpMailFaxProva"_s).toInt(), ++aperture);
    };
    riapri(false);
    riapri(true);
    prova.impostazioni.ScriviByNome(u"DataBrunnak"_s, u"202601010000"_s);
    riapri(false);
    riapri(true);
}

void TestDatiStampa::dueProgrammi()
{
    RegistroProva prova;
    Database secondo(prova.db.percorso());
    const QString cartella = QFileInfo(DatabaseLocale::percorso(prova.db)).path();
    QString percorso;
    {
        const DatabaseLocale locale(secondo, u"TESSAVORNE"_s, cartella);
        percorso = DatabaseLocale::percorso(secondo);
        QVERIFY(percorso != DatabaseLocale::percorso(prova.db));
        QVERIFY(QFileInfo::exists(percorso));
    }
    QVERIFY(!QFileInfo::exists(percorso));
}

PROVA(TestDatiStampa)
#include "test_print_data.moc"
