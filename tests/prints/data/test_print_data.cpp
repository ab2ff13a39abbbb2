#include "core/local_database.h"
#include "prints/data/print_data.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestDatiStampa : public QObject
{
    Q_OBJECT

private slots:
    void queryETabelle();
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

PROVA(TestDatiStampa)
#include "test_print_data.moc"
