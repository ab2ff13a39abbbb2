#include "platform/values/error.h"
#include "platform/values/rounding.h"
#include "support/test_main.h"

class TestArrotondamento : public QObject
{
    Q_OBJECT

private slots:
    void leMetaVannoAlPari();
    void percentuali();
};

void TestArrotondamento::leMetaVannoAlPari()
{
    const std::pair<int, int> decimi[]{{25, 2}, {35, 4}, {26, 3}, {34, 3}, {5, 0}, {0, 0}, {5475, 548}, {125, 12}};
    for (const auto &[valore, atteso] : decimi) {
        QCOMPARE(dividiAlPari(valore, 10), atteso);
        QCOMPARE(dividiAlPari(-valore, 10), -atteso);
        QCOMPARE(dividiAlPari(valore, -10), -atteso);
        QCOMPARE(arrotondaAlPari(valore / 10.0), atteso);
        QCOMPARE(arrotondaAlPari(-valore / 10.0), -atteso);
    }
    QCOMPARE(arrotondaAlPari(1.015 * 100), 102); // 101,49999999999999 in binary
    QVERIFY_THROWS_EXCEPTION(Errore, dividiAlPari(1, 0));
}

void TestArrotondamento::percentuali()
{
    QCOMPARE(percentoAlPari(Euro::daCentesimi(10250), 5).centesimi(), 512);
    QCOMPARE(percentoAlPari(Euro::daCentesimi(10270), 5).centesimi(), 514);
    QCOMPARE(percentoAlPari(Euro::daCentesimi(20000), 2.5, 30, 365).centesimi(), 41);
    QVERIFY_THROWS_EXCEPTION(Errore, percentoAlPari(Euro::daCentesimi(1'000'000'000'000'000), 100));
}

PROVA(TestArrotondamento)
#include "test_rounding.moc"
