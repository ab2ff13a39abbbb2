#include "platform/values/csv_field.h"
#include "platform/values/euro.h"
#include "platform/values/format.h"
#include "support/test_main.h"

// What is not plainly one day or one amount is refused, never guessed.
class TestValoriScritti : public QObject
{
    Q_OBJECT

private slots:
    void formule();
    void date();
    void importi();
};

void TestValoriScritti::date()
{
    const std::pair<QString, QDate> buone[]{
        {u"1/2/2024"_s, {2024, 2, 1}},     {u" 1.2.24 "_s, {2024, 2, 1}}, {u"010224"_s, {2024, 2, 1}},
        {u"17021950"_s, {1950, 2, 17}},    {u"17-2-50"_s, {1950, 2, 17}}, {u"30/12/1899"_s, {1899, 12, 30}},
        {u"31/12/9999"_s, {9999, 12, 31}},
    };
    for (const auto &[testo, giorno] : buone)
        QCOMPARE(dataDaTesto(testo), giorno);
    for (const QString &testo :
         u"|31/12|1985|11224|1122024|1/122024|1/2/0202|1/2/202|1/2/2924|31/02/2024|20120101"_s.split(u'|'))
        QVERIFY2(!dataDaTesto(testo).isValid(), qPrintable(testo));
}

void TestValoriScritti::importi()
{
    const std::pair<QString, qint64> buoni[]{
        {u"1.234,50"_s, 123450}, {u"1.234"_s, 123400},    {u"1.234.567"_s, 123456700},
        {u"€ 12"_s, 1200},       {u"12,5 €"_s, 1250},     {u"12.5"_s, 1250},
        {u",50"_s, 50},          {u"12,"_s, 1200},        {u"-0,05"_s, -5},
        {u"€ -3,10"_s, -310},    {u"1,234.50"_s, 123450}, {u"0"_s, 0},
    };
    for (const auto &[testo, centesimi] : buoni)
        QCOMPARE(Euro::daTesto(testo), Euro::daCentesimi(centesimi));
    for (const QString &testo :
         u"|-|,|€|0.125|1.2.3|1,234|1,2,3|12.34,5|1234.567|12 50|1e3|12€50|99999999999999"_s.split(u'|'))
        QVERIFY2(!Euro::daTesto(testo), qPrintable(testo));
}

void TestValoriScritti::formule()
{
    for (const QString &testo : {u"=1+1"_s, u" =A1"_s, u"\"=A1\""_s, u"@SUM(A1)"_s, u"+A1"_s, u"-2+3+cmd|' /C x'!A0"_s})
        QCOMPARE(senzaFormula(testo), QString(u'\'' + testo));
    for (const QString &testo : {u"ROSSI"_s, u"-1.234,50"_s, u"+39 (051) 12-34/5 int. 6"_s, u"-"_s, u"a@b.it"_s})
        QCOMPARE(senzaFormula(testo), testo);
}

PROVA(TestValoriScritti)
#include "test_typed_values.moc"
