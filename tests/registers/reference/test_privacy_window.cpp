#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestPrivacyPersona : public QObject
{
    Q_OBJECT

private slots:
    void salvaIConsensi();
};

void TestPrivacyPersona::salvaIConsensi()
{
    RegistroProva prova;
    prova.db.eseguiTutti(u"INSERT INTO tb_privacy VALUES (1, 'Sito'), (2, 'Albo stampato');"
                         "INSERT INTO privacy (id, classe, cd_matr, aut_email) VALUES (2, 'P', 1, 1)"_s);
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const Passaggio persona{.classe = u"C"_s, .cdMatr = membro};
    const auto righe = [&] {
        return prova.db
            .valore(u"SELECT group_concat(id || aut_res || aut_email || COALESCE(data_autorizzazione, '')) "
                    "FROM privacy WHERE classe = 'C'"_s)
            .toString();
    };
    Pilota finestra(prova.sessione, u"frmPrivacyPersona", persona);
    finestra.spunta(u"aut_email1", true);
    finestra.premi(u"cmdConferma");
    QCOMPARE(righe(), u"1012026-03-16"_s); // no row for the profile that says nothing
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM ragioniere WHERE fl_web"_s));
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM privacy WHERE classe = 'P' AND aut_email"_s));

    Pilota ancora(prova.sessione, u"frmPrivacyPersona", persona);
    QVERIFY(ancora.spuntato(u"aut_email1"));
    ancora.spunta(u"aut_email1", false);
    ancora.premi(u"cmdConferma"_s);
    QCOMPARE(righe(), u"1002026-03-16"_s); // withdrawn, and it shows when it was given
}

PROVA(TestPrivacyPersona)
#include "test_privacy_window.moc"
