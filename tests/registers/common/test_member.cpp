/*
 * Checks that a member's date and state come from the right one of his two registers, both through
 * the object read by key and through the SQL fragments used in searches. Both sides must agree
 * that a NULL cd_stato_attuale leads to the elenco columns.
 */
#include "registers/common/people/member.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestRagioniere : public QObject
{
    Q_OBJECT

private slots:
    void ilRegistroSuCuiSta();
    void loStatoNelleRicerche();
};

void TestRagioniere::ilRegistroSuCuiSta()
{
    RegistroProva prova;
    // The trailing space in the surname must not show in cognomenome. The elenco values differ
    // from the default ones, so a value read from the wrong register is noticed.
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

void TestRagioniere::loStatoNelleRicerche()
{
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    // Each case fills the flag, cd_stato_attuale and cd_stato_elenco in that order, and expects
    // the elenco test, the state and the presence test. For "1, 'CA', 'SO'" the flag selects SO,
    // which counts as present, hence "1 SO 1".
    const struct
    {
        const char *stati;
        QStringView atteso;
    } casi[]{
        {"0, 'IS', NULL", u"0 IS 1"}, {"1, 'CA', 'SO'", u"1 SO 1"},
        {"0, 'CA', 'CA'", u"0 CA 0"}, {"0, NULL, 'CA'", u"1 CA 0"}, // he has left the only register he was on
        {"0, NULL, NULL", u"0  0"},
    };
    for (const auto &[stati, atteso] : casi) {
        prova.db.esegui(u"UPDATE ragioniere SET (fl_iscritto_elenco, cd_stato_attuale, cd_stato_elenco) = (%1)"_s.arg(
            QLatin1StringView(stati)));
        // COALESCE is needed because joining a NULL would make the whole text NULL. With no state
        // at all, two spaces remain side by side.
        QCOMPARE(prova.db
                     .valore(u"SELECT %1 || ' ' || COALESCE(%2, '') || ' ' || %3 FROM ragioniere"_s.arg(
                         sqlInElenco(), sqlStatoIscritto(), sqlPresente()))
                     .toString(),
                 atteso);
    }
    // The quotes are part of the value, so NULL reaches the database as a real NULL. It counts as
    // alive, and the letter S counts in either case.
    for (const auto &[decesso, morto] : {std::pair{"NULL", 0}, {"'N'", 0}, {"'S'", 1}, {"'s'", 1}}) {
        prova.db.esegui(u"UPDATE ragioniere SET fl_decesso = "_s + QLatin1StringView(decesso));
        QCOMPARE(prova.db.valore(u"SELECT %1 FROM ragioniere"_s.arg(sqlDeceduto())), morto);
    }
}

PROVA(TestRagioniere)
#include "test_member.moc"
