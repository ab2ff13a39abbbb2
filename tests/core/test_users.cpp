#include "core/users.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestUtenti : public QObject
{
    Q_OBJECT

private slots:
    void accesso_data();
    void accesso();
    void diritti_data();
    void diritti();
    void primoAmministratore();
    void restaUnAmministratore();
    void cambioPassword();
};

void TestUtenti::accesso_data()
{
    QTest::addColumn<QString>("codice");
    QTest::addColumn<QString>("password");
    QTest::addColumn<bool>("entra");
    QTest::newRow("giusta") << "ANNA"
                            << "segreta-1" << true;
    QTest::newRow("codice in minuscolo e con spazi") << " anna "
                                                     << "segreta-1" << true;
    QTest::newRow("password con altre maiuscole") << "ANNA"
                                                  << "Segreta-1" << false;
    QTest::newRow("password vuota") << "ANNA"
                                    << "" << false;
    QTest::newRow("sconosciuto") << "BRUNO"
                                 << "segreta-1" << false;
    QTest::newRow("disabilitato") << "CARLA"
                                  << "segreta-1" << false;
    QTest::newRow("senza password") << "DARIO"
                                    << "" << false;
    QTest::newRow("senza password, con quella di comodo") << "DARIO"
                                                          << "nessuno" << false;
}

void TestUtenti::accesso()
{
    QFETCH(QString, codice);
    QFETCH(QString, password);
    RegistroProva prova;
    const Edizione &edizione = prova.sessione.edizione;
    Utenti::crea(prova.db, edizione, {.codice = u"ANNA"_s, .livello = u"2"_s}, u"segreta-1"_s);
    Utenti::crea(prova.db, edizione, {.codice = u"CARLA"_s, .livello = u"2"_s, .disabilitato = true}, u"segreta-1"_s);
    prova.db.inserisci(u"codice"_s, {{u"cd_utente"_s, u"DARIO"_s}, {u"cd_auth"_s, u"2"_s}});

    const auto accesso = Utenti::accedi(prova.db, edizione, codice, password);
    QTEST(accesso.has_value(), "entra");
    if (accesso)
        QCOMPARE(accesso->utente.codice, u"ANNA"_s);
    QVERIFY(!prova.db.valore(u"SELECT cd_password FROM codice WHERE cd_utente = 'ANNA'"_s)
                 .toString()
                 .contains(u"segreta"_s));
}

void TestUtenti::diritti_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("livello");
    QTest::addColumn<int>("quote"); // as stored, where rights stand per area
    QTest::addColumn<bool>("apre");
    QTest::addColumn<bool>("modifica");
    QTest::addColumn<bool>("stampa");
    QTest::newRow("ruolo che modifica") << "TESSAVORNE"
                                        << "2" << 0 << true << true << true;
    QTest::newRow("ruolo che guarda") << "TESSAVORNE"
                                      << "3" << 15 << true << false << true;
    QTest::newRow("area chiusa") << "FALCORIN"
                                 << "2" << 0 << false << false << false;
    QTest::newRow("area senza stampa") << "FALCORIN"
                                       << "2" << 3 << true << true << false;
    QTest::newRow("area chiusa, in parte raggiunta da altre") << "FALCORIN"
                                                              << "2" << 2 << false << true << false;
    QTest::newRow("chi guarda non modifica mai") << "SOLVARIS"
                                                 << "3" << 15 << true << false << true;
}

void TestUtenti::diritti()
{
    QFETCH(QString, edizione);
    QFETCH(QString, livello);
    QFETCH(int, quote);
    RegistroProva prova(edizione);
    const Area conStampa[]{Area::Quote, Area::Gruppi, Area::Disciplinare};
    Utente anna{.codice = u"ANNA"_s, .livello = livello};
    for (const Area area : conStampa)
        anna.diritti[area] = quote;
    Utenti::crea(prova.db, prova.sessione.edizione, anna, u"segreta-1"_s);
    const Utente utente = Utenti::accedi(prova.db, prova.sessione.edizione, u"ANNA"_s, u"segreta-1"_s)->utente;
    for (const Area area : conStampa) {
        QTEST(utente.puo(area, Aprire), "apre");
        QTEST(utente.puo(area, Modificare), "modifica");
        QTEST(utente.puo(area, Stampare), "stampa");
    }
    QVERIFY(!utente.puo(Area::Amministratori, Aprire));
    // Where the right to print has no tick of its own, it comes with opening the area.
    Utenti::crea(prova.db, prova.sessione.edizione,
                 {.codice = u"UGO"_s, .livello = livello, .diritti = {{Area::StudiAssociati, Aprire}}}, u"segreta-1"_s);
    QVERIFY(Utenti::accedi(prova.db, prova.sessione.edizione, u"UGO"_s, u"segreta-1"_s)
                ->utente.puo(Area::StudiAssociati, Stampare | Esportare));
}

void TestUtenti::primoAmministratore()
{
    RegistroProva prova(u"FALCORIN"_s);
    const Edizione &edizione = prova.sessione.edizione;
    prova.db.esegui(u"INSERT INTO sicurezza (cd_utente, cd_auth, cd_password, fl_utente_disabilitato) "
                    "VALUES ('EX', '1', 'scrypt$', 1)"_s);
    QVERIFY(Utenti::senzaAmministratore(prova.db, edizione));
    Utenti::creaAmministratore(prova.db, edizione, u"segreta-1"_s, prova.dialogo.oggi());
    QVERIFY(!Utenti::senzaAmministratore(prova.db, edizione));
    const auto accesso = Utenti::accedi(prova.db, edizione, u"SYSADM"_s, u"segreta-1"_s);
    QVERIFY(accesso && accesso->utente.amministratore() && !accesso->cambiaPassword);
    QVERIFY(accesso->utente.puo(Area::Albo, Modificare));
    // From then on nobody else makes himself one.
    QVERIFY_THROWS_EXCEPTION(Errore,
                             Utenti::creaAmministratore(prova.db, edizione, u"un'altra-2"_s, prova.dialogo.oggi()));
}

void TestUtenti::restaUnAmministratore()
{
    RegistroProva prova;
    const Edizione &edizione = prova.sessione.edizione;
    Utenti::creaAmministratore(prova.db, edizione, u"segreta-1"_s, prova.dialogo.oggi());
    Utente unico = *Utenti::leggi(prova.db, edizione, u"SYSADM"_s);
    unico.livello = u"2"_s;
    QVERIFY_THROWS_EXCEPTION(Errore, Utenti::modifica(prova.db, edizione, unico));
    QVERIFY(Utenti::leggi(prova.db, edizione, u"SYSADM"_s)->amministratore());
}

void TestUtenti::cambioPassword()
{
    RegistroProva prova;
    const Edizione &edizione = prova.sessione.edizione;
    Utenti::crea(prova.db, edizione, {.codice = u"ANNA"_s, .livello = u"2"_s}, u"provvisoria"_s);
    QVERIFY(Utenti::accedi(prova.db, edizione, u"ANNA"_s, u"provvisoria"_s)->cambiaPassword);
    Utenti::impostaPassword(prova.db, edizione, u"ANNA"_s, u"scelta da me"_s, prova.dialogo.oggi());
    QVERIFY(!Utenti::accedi(prova.db, edizione, u"ANNA"_s, u"provvisoria"_s));
    QVERIFY(!Utenti::accedi(prova.db, edizione, u"ANNA"_s, u"scelta da me"_s)->cambiaPassword);

    QVERIFY(!Utenti::difetto(u"corta"_s).isEmpty());
    QVERIFY(!Utenti::difetto(u"la stessa"_s, u"la stessa"_s).isEmpty());
    QVERIFY(Utenti::difetto(u"una nuova"_s, u"la vecchia"_s).isEmpty());
}

PROVA(TestUtenti)
#include "test_users.moc"
