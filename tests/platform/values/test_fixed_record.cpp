#include "platform/values/error.h"
#include "platform/values/euro.h"
#include "platform/values/fixed_record.h"
#include "support/test_main.h"

namespace {

Tracciato ordine()
{
    return {28,
            {Tracciato::fisso(2, u"14"_s),
             {4, 6, u"nome"_s},
             {10, 5, u"importo"_s, Tracciato::Numero},
             {15, 6, u"scadenza"_s, Tracciato::Data},
             {22, 6, u"comune"_s, Tracciato::Maiuscolo},
             Tracciato::fisso(28, u"E"_s)}};
}

} // namespace

class TestTracciato : public QObject
{
    Q_OBJECT

private slots:
    void scrittoERiletto();
    void nessunTestoSpostaGliAltri_data();
    void nessunTestoSpostaGliAltri();
    void rifiuti();
};

void TestTracciato::scrittoERiletto()
{
    const QByteArray record = ordine().scrivi({{u"nome"_s, u"Nicolò"_s},
                                               {u"importo"_s, QVariant::fromValue(Euro::daCentesimi(1205))},
                                               {u"scadenza"_s, u"2000-02-29"_s},
                                               {u"comune"_s, u"Forlì"_s}});
    QCOMPARE(record, " 14Nicol\xf2"
                     "01205290200 FORL\xcc E");
    QCOMPARE(ordine().scrivi({}), " 14      00000             E");

    const QByteArrayList righe = Tracciato::righe(record + "\r\n 70\n\n\x1a");
    QCOMPARE(righe.size(), 2);
    QCOMPARE(ordine().leggi(righe[0], u"comune"_s), u"FORLÌ"_s);
    QCOMPARE(ordine().leggi(righe[0], u"importo"_s), 1205);
    QCOMPARE(ordine().leggi(righe[0], u"scadenza"_s), QDate(2000, 2, 29));
    QVERIFY(ordine().leggi(righe[1], u"scadenza"_s).isNull());
}

void TestTracciato::nessunTestoSpostaGliAltri_data()
{
    QTest::addColumn<QString>("nome");
    QTest::addColumn<QByteArray>("scritto");
    QTest::newRow("lungo") << u"Della Rovere"_s << QByteArray("Della ");
    QTest::newRow("a capo") << u"a\r\nb\tc"_s << QByteArray("a  b c");
    QTest::newRow("euro") << u"€’"_s << QByteArray("\x80\x92    ");
    QTest::newRow("altro alfabeto") << u"Łu😀k"_s << QByteArray("Lu?k  ");
    QTest::newRow("accento a parte") << u"Fo\u0300"_s << QByteArray("F\xf2    ");
}

void TestTracciato::nessunTestoSpostaGliAltri()
{
    QFETCH(QString, nome);
    QFETCH(QByteArray, scritto);
    QCOMPARE(ordine().scrivi({{u"nome"_s, nome}, {u"importo"_s, 7}}), " 14" + scritto + "00007             E");
}

void TestTracciato::rifiuti()
{
    const QVariantMap errati[]{{{u"importo"_s, 100000}},
                               {{u"importo"_s, -1}},
                               {{u"importo"_s, 1.5}},
                               {{u"scadenza"_s, u"domani"_s}},
                               {{u"cognome"_s, u"ROSSI"_s}}};
    for (const QVariantMap &valori : errati)
        QVERIFY_THROWS_EXCEPTION(Errore, ordine().scrivi(valori));
    QVERIFY_THROWS_EXCEPTION(Errore, ordine().leggi(" 14      00I05", u"importo"_s));
    QVERIFY_THROWS_EXCEPTION(Errore, ordine().leggi(" 14      00105300224", u"scadenza"_s));
    QVERIFY_THROWS_EXCEPTION(Errore, Tracciato(10, {{1, 5, u"a"_s}, {5, 2, u"b"_s}}));
    QVERIFY_THROWS_EXCEPTION(Errore, Tracciato(10, {{7, 5, u"a"_s}}));
}

PROVA(TestTracciato)
#include "test_fixed_record.moc"
