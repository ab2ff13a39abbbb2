#include "registers/common/people/member.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestRagioniere : public QObject
{
    Q_OBJECT

private slots:
    void ilRegistroSuCuiSta();
};

void TestRagioniere::ilRegistroSuCuiSta()
{
    RegistroProva prova;
    const int chiave = prova.iscritto(
        u"ROSSI "_s, u"ANNA"_s, {{u"cd_stato_elenco"_s, u"SO"_s}, {u"dt_iscrizione_elenco"_s, QDate(2020, 1, 2)}});
    QVERIFY(!clsRagioniere::cerca(prova.sessione, 99));
    auto iscritto = clsRagioniere::cerca(prova.sessione, chiave);
    QCOMPARE(iscritto->cognomenome(), u"ROSSI ANNA"_s);
    QCOMPARE(iscritto->DataIscrizione(), QDate(2010, 5, 12));
    QCOMPARE(iscritto->CdStatoAttuale(), u"IS"_s);
    QCOMPARE(iscritto->NumeroIscrizioneEsteso(), u"101"_s);

    prova.db.esegui(u"UPDATE ragioniere SET cd_stato_attuale = NULL"_s); // whatever the flag says
    iscritto = clsRagioniere::cerca(prova.sessione, chiave);
    QCOMPARE(iscritto->DataIscrizione(), QDate(2020, 1, 2));
    QCOMPARE(iscritto->CdStatoAttuale(), u"SO"_s);
}

PROVA(TestRagioniere)
#include "test_member.moc"
