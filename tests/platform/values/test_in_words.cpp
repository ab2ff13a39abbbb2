#include "platform/values/in_words.h"
#include "support/test_main.h"

class TestInLettere : public QObject
{
    Q_OBJECT

private slots:
    void numeri_data();
    void numeri();
    void importi();
};

void TestInLettere::numeri_data()
{
    QTest::addColumn<qint64>("numero");
    QTest::addColumn<QString>("lettere");
    const std::pair<qint64, QString> casi[]{
        {0, u"zero"_s},
        {3, u"tre"_s},
        {21, u"ventuno"_s},
        {23, u"ventitré"_s},
        {28, u"ventotto"_s},
        {90, u"novanta"_s},
        {101, u"centouno"_s},
        {103, u"centotré"_s},
        {108, u"centotto"_s},
        {180, u"centottanta"_s},
        {999, u"novecentonovantanove"_s},
        {1000, u"mille"_s},
        {1821, u"milleottocentoventuno"_s},
        {3000, u"tremila"_s},
        {23'003, u"ventitremilatré"_s},
        {1'000'000, u"un milione"_s},
        {2'000'003, u"due milioni tre"_s},
        {1'003'000'100, u"un miliardo tre milioni cento"_s},
        {-12, u"meno dodici"_s},
    };
    for (const auto &[numero, lettere] : casi)
        QTest::newRow(qPrintable(QString::number(numero))) << numero << lettere;
}

void TestInLettere::numeri()
{
    QFETCH(qint64, numero);
    QTEST(inLettere(numero), "lettere");
}

void TestInLettere::importi()
{
    QCOMPARE(inLettere(Euro::daCentesimi(12050)), u"centoventi/50"_s);
    QCOMPARE(inLettere(Euro::daCentesimi(12005)), u"centoventi/05"_s);
    QCOMPARE(inLettere(Euro::daCentesimi(12050), false), u"centoventi"_s);
    QCOMPARE(inLettere(Euro::daCentesimi(-50)), u"meno zero/50"_s);
}

PROVA(TestInLettere)
#include "test_in_words.moc"
