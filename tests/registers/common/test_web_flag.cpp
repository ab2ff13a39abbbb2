#include "registers/common/people/web_flag.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestFlagWeb : public QObject
{
    Q_OBJECT

private slots:
    void segnaSoltantoLaPersona();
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
        QCOMPARE(prova.db.valore(u"SELECT group_concat(cd_matr) FROM ragioniere WHERE fl_web"_s).toInt(), primo);
        QCOMPARE(prova.db.esiste(u"SELECT 1 FROM ragioniere WHERE fl_albo_unico"_s), edizione == u"FALCORIN"_s);
        QCOMPARE(prova.db.valore(u"SELECT group_concat(cd_gruppo) FROM associati WHERE fl_web"_s).toInt(), 2);
    }
}

void TestFlagWeb::classeErrata()
{
    RegistroProva prova;
    QVERIFY_THROWS_EXCEPTION(Errore, FlagWeb::impostaClasse(prova.sessione, u"S", 1));
}

PROVA(TestFlagWeb)
#include "test_web_flag.moc"
