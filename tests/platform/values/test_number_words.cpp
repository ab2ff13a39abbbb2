#include "platform/values/number_words.h"
#include "support/test_main.h"

class TestInLettere : public QObject
{
    Q_OBJECT

private slots:
    void numeri();
};

void TestInLettere::numeri()
{
    const std::pair<qint64, QString> casi[]{{0, u"zero"_s},
                                            {16, u"sedici"_s},
                                            {21, u"ventuno"_s},
                                            {23, u"ventitré"_s},
                                            {88, u"ottantotto"_s},
                                            {100, u"cento"_s},
                                            {180, u"centottanta"_s},
                                            {271, u"duecentosettantuno"_s},
                                            {1000, u"mille"_s},
                                            {1001, u"milleuno"_s},
                                            {21003, u"ventunomilatré"_s},
                                            {1'000'000, u"unmilione"_s},
                                            {2'300'010, u"duemilionitrecentomiladieci"_s},
                                            {-5, u"meno cinque"_s}};
    for (const auto &[numero, parole] : casi)
        QCOMPARE(inLettere(numero), parole);
}

PROVA(TestInLettere)
#include "test_number_words.moc"
