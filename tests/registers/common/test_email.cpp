/*
 * Checks which e-mail addresses are accepted, and how a form field deals with a wrong one by
 * asking the user through the scripted dialogue.
 */
#include "registers/common/people/email.h"
#include "support/scripted_dialogue.h"
#include "support/test_main.h"

class TestEmail : public QObject
{
    Q_OBJECT

private slots:
    void valido_data();
    void valido();
    void chiedeDiCorreggere();
};

void TestEmail::valido_data()
{
    QTest::addColumn<QString>("indirizzo");
    QTest::addColumn<bool>("atteso");
    // Spaces around the address are tolerated; inside it they are not.
    for (const char *giusto : {"mario.rossi@ordine.it", " m@a.b.museum ", "m_r+x@a-b.it"})
        QTest::newRow(giusto) << QString::fromLatin1(giusto) << true;
    for (const char *errato :
         {"", "@a.it", "m@a", "m@a.i", "m@a.i1", "m@b@a.it", "m rossi@a.it", "o'k@a.it", "m@a.it;n@a.it"})
        QTest::newRow(errato) << QString::fromLatin1(errato) << false;
}

void TestEmail::valido()
{
    QFETCH(const QString, indirizzo);
    QTEST(indirizzoEmailValido(indirizzo), "atteso");
}

void TestEmail::chiedeDiCorreggere()
{
    DialogoProva dialogo;
    CampoTesto casella;
    // An empty field passes without a question, though the empty string is not a valid address.
    QVERIFY(controllaCampoEmail(dialogo, &casella, u"PEC"_s));
    casella.setText(u"mario.rossi"_s);
    dialogo.rispondi(Risposta::No);
    // No keeps the address as typed and lets the caller go on; Yes returns false, so that it can
    // be corrected.
    QVERIFY(controllaCampoEmail(dialogo, &casella, u"PEC"_s));
    dialogo.rispondi(Risposta::Si);
    QVERIFY(!controllaCampoEmail(dialogo, &casella, u"PEC"_s));
    QCOMPARE(dialogo.detti().last(), u"L'indirizzo PEC non è corretto. Vuoi correggerlo?"_s);
}

PROVA(TestEmail)
#include "test_email.moc"
