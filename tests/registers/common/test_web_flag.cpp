/*
 * Checks which rows get fl_web when a person or a group is marked, and how the mark spreads to the
 * associations, groups and trainees that name a person. In each test other rows are present that
 * must stay unmarked, so a mark set too widely shows up as well as a missing one.
 */
#include "registers/common/people/web_flag.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestFlagWeb : public QObject
{
    Q_OBJECT

private slots:
    void segnaSoltantoLaPersona();
    void chiLoNomina();
    void classeErrata();
};

void TestFlagWeb::segnaSoltantoLaPersona()
{
    for (const QString &edizione : {u"TESSAVORNE"_s, u"FALCORIN"_s}) {
        RegistroProva prova(edizione);
        const int primo = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
        prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
        prova.db.eseguiTutti(u"INSERT INTO associati (cd_gruppo) VALUES (1), (2)"_s);
        FlagWeb::imposta(prova.sessione, primo);
        FlagWeb::impostaClasse(prova.sessione, u"A", 2);
        // A list such as 1,2 does not convert and would give 0, so this equality also proves that
        // a single row was marked.
        QCOMPARE(prova.db.valore(u"SELECT group_concat(cd_matr) FROM ragioniere WHERE fl_web"_s).toInt(), primo);
        // The second flag belongs to one of the two editions only.
        QCOMPARE(prova.db.esiste(u"SELECT 1 FROM ragioniere WHERE fl_albo_unico"_s), edizione == u"FALCORIN"_s);
        QCOMPARE(prova.db.valore(u"SELECT group_concat(cd_gruppo) FROM associati WHERE fl_web"_s).toInt(), 2);
    }
}

// Only a save that says who he is reaches them.
void TestFlagWeb::chiLoNomina()
{
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    // For each kind one row names C 1 and one does not: 2 and 4 differ in class, 6 in person. Keys
    // do not overlap across tables, so the joined list 1,3,5 is unambiguous.
    prova.db.eseguiTutti(
        u"INSERT INTO associati (cd_gruppo) VALUES (1), (2); INSERT INTO gruppi (cd_gruppo) VALUES (3), (4);"
        "INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr) VALUES (1, 'C', 1), (2, 'S', 1);"
        "INSERT INTO componenti (cd_gruppo, cd_classe, cd_matr) VALUES (3, 'C', 1), (4, 'P', 1);"
        "INSERT INTO praticante (cd_matr, cd_classe_prof, cd_matr_prof) VALUES (5, 'C', 1), (6, 'C', 2)"_s);
    const auto segnatiDopo = [&](const QString &colonna) {
        // The map stands for the saved columns; only the column name changes between the two
        // calls, and it decides whether anyone is marked.
        FlagWeb::impostaChiLoNomina(prova.db, u"C", 1, {{colonna, u"X"_s}});
        return prova.db
            .valore(
                u"SELECT group_concat(c) FROM (SELECT cd_gruppo c FROM associati WHERE fl_web UNION SELECT "
                "cd_gruppo FROM gruppi WHERE fl_web UNION SELECT cd_matr FROM praticante WHERE fl_web ORDER BY 1)"_s)
            .toString();
    };
    QCOMPARE(segnatiDopo(u"ds_ind_res"_s), QString());
    QCOMPARE(segnatiDopo(u"cd_fiscale"_s), u"1,3,5"_s);
}

void TestFlagWeb::classeErrata()
{
    RegistroProva prova;
    // A class that has no place here must raise an error, not be passed over in silence.
    QVERIFY_THROWS_EXCEPTION(Errore, FlagWeb::impostaClasse(prova.sessione, u"S", 1));
}

PROVA(TestFlagWeb)
#include "test_web_flag.moc"
