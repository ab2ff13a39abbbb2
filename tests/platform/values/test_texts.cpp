#include "platform/values/texts.h"
#include "support/test_main.h"

class TestTesti : public QObject
{
    Q_OBJECT

private slots:
    void lettere();
    void iniziali();
    void tag();
    void modifiche();
};

void TestTesti::lettere()
{
    QCOMPARE(Testi::normalizzaLettere(u"D'Agostìni Ü. 3*"_s), u"DAGOSTINIU*"_s);
    QCOMPARE(Testi::normalizzaLettere(u"Đorđević Wałęsa"_s), u"DORDEVICWALESA"_s);
    QCOMPARE(Testi::normalizzaLettere(u"De Rossi"_s, true), u"DE ROSSI"_s);
    QCOMPARE(Testi::filtraCaratteri(u"Prot. 3/2024 – città"_s, Testi::Ammessi::NomeFile), u"Prot.32024citt"_s);
    QCOMPARE(Testi::filtraCaratteri(u"Prot. 3/2024 – città"_s, Testi::Ammessi::Ascii), u"Prot. 3/2024  citt"_s);
}

void TestTesti::iniziali()
{
    QCOMPARE(Testi::inizialiMaiuscole(u" SAN GIOVANNI D'ASSO (si) "_s), u"San Giovanni D'asso (SI)"_s);
    QCOMPARE(Testi::capitalizzaTesto(u"SAN GIOVANNI D'ASSO (si)"_s), u"San Giovanni D'Asso (si)"_s);
}

void TestTesti::tag()
{
    QString testo = u"Note varie <DataFineEA>31/12/2023"_s;
    QCOMPARE(Testi::leggiTag(testo, u"DataFineEA"_s).value(), u"31/12/2023"_s);
    QVERIFY(!Testi::leggiTag(testo, u"DataRipresaEA"_s));
    testo = Testi::scriviTag(testo, u"Email"_s, u" a@b.it "_s, true);
    QCOMPARE(testo, u"Note varie <DataFineEA>31/12/2023<Email>a@b.it</Email>"_s);
    testo = Testi::scriviTag(testo, u"DataFineEA"_s, u"x"_s);
    QCOMPARE(testo, u"Note varie <DataFineEA>x<Email>a@b.it</Email>"_s);
}

void TestTesti::modifiche()
{
    QCOMPARE(Testi::testoModifica(u"CAP"_s, u"40100 "_s, u"40121"_s), u"CAP: sostituito [40100] con [40121]"_s);
    QCOMPARE(Testi::testoModifica(u"CAP"_s, u"40100 "_s, u"40100"_s), QString());
    QCOMPARE(Testi::testoModifica(u"CAP"_s, u"40100 "_s, u"40100"_s, true), u"CAP: invariato [40100]"_s);
}

PROVA(TestTesti)
#include "test_texts.moc"
