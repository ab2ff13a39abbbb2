#include "core/window.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/fields.h"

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
    const auto apri = [&] {
        return Catalogo::crea(prova.sessione, u"frmPrivacyPersona"_s, {.classe = u"C"_s, .cdMatr = membro}, nullptr);
    };
    const auto righe = [&] {
        return prova.db
            .valore(u"SELECT group_concat(id || aut_res || aut_email || COALESCE(data_autorizzazione, '')) "
                    "FROM privacy WHERE classe = 'C'"_s)
            .toString();
    };
    auto finestra = apri();
    finestra->findChild<CampoSpunta *>(u"aut_email1"_s)->setChecked(true);
    finestra->findChild<QPushButton *>(u"cmdConferma"_s)->click();
    QCOMPARE(righe(), u"1012026-03-16"_s); // no row for the profile that says nothing
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM ragioniere WHERE fl_web"_s));
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM privacy WHERE classe = 'P' AND aut_email"_s));

    finestra = apri();
    QVERIFY(finestra->findChild<CampoSpunta *>(u"aut_email1"_s)->isChecked());
    finestra->findChild<CampoSpunta *>(u"aut_email1"_s)->setChecked(false);
    finestra->findChild<QPushButton *>(u"cmdConferma"_s)->click();
    QCOMPARE(righe(), u"1002026-03-16"_s); // withdrawn, and it shows when it was given
}

PROVA(TestPrivacyPersona)
#include "test_privacy_window.moc"
