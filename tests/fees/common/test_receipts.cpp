/*
 * Tests how receipt numbers are found among the stored payments: the number for a payment of a
 * given day, and the highest one used in a year through a channel. Both tests add payments with
 * paga and query as they go, so later expectations rest on the rows added before.
 */
#include "fees/common/receipts.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestRicevute : public QObject
{
    Q_OBJECT

private slots:
    void perData();
    void perCanale();
};

namespace {

void paga(RegistroProva &prova, const QString &classe, int persona, QDate giorno, int ricevuta, int competenza = 2025,
          const QString &canale = u"1"_s)
{
    prova.db.inserisci(u"quote_pagate"_s, {{u"cd_tip_collegio"_s, classe},
                                           {u"cd_matr"_s, persona},
                                           {u"dt_versamento"_s, giorno},
                                           {u"cd_ann_comp"_s, QString::number(competenza)},
                                           {u"cd_tip_pagamento"_s, u"4"_s},
                                           {u"cd_tip_versamento"_s, canale},
                                           {u"nr_ricevuta"_s, ricevuta}});
}

} // namespace

void TestRicevute::perData()
{
    RegistroProva prova;
    const QDate giorno(2025, 12, 31);
    const auto numero = [&](const QString &classe, QDate versamento, const QString &tipo = u"4"_s) {
        return Ricevute::numeroPerData(prova.db, classe, 7, versamento, tipo);
    };
    QCOMPARE(numero(u"C"_s, giorno), 1);
    paga(prova, u"C"_s, 7, giorno, 12);
    paga(prova, u"P"_s, 7, giorno, 15);
    paga(prova, u"C"_s, 8, giorno, 20);
    QCOMPARE(numero(u"C"_s, giorno), 12); // the same receipt; not the trainee's with the same key
    // The stored rows have payment type 4: asking for 0 still finds receipt 12, while 1 finds none
    // and starts again from 1.
    QCOMPARE(numero(u"C"_s, giorno, u"0"_s), 12);
    QCOMPARE(numero(u"C"_s, giorno, u"1"_s), 1);
    // She has no receipt on that day, so it is the highest of the year plus one: 20 + 1.
    QCOMPARE(numero(u"C"_s, giorno.addDays(-1)), 21);
    QCOMPARE(numero(u"C"_s, giorno.addDays(1)), 1); // another year
}

void TestRicevute::perCanale()
{
    RegistroProva prova;
    QCOMPARE(Ricevute::ultimo(prova.db, 2025, 2025, u"1"_s), 0);
    paga(prova, u"C"_s, 7, {2025, 1, 1}, 5);
    paga(prova, u"C"_s, 7, {2025, 1, 2}, 9, 2024);
    paga(prova, u"C"_s, 7, {2025, 1, 2}, 8, 2025, u"2"_s);
    paga(prova, u"C"_s, 7, {2026, 1, 2}, 7);
    // Each higher number is ruled out by one thing: 9 by competence 2024, 8 by channel 2, 7 by its
    // payment in 2026.
    QCOMPARE(Ricevute::ultimo(prova.db, 2025, 2025, u"1"_s), 5);
    prova.db.esegui(u"UPDATE quote_pagate SET cd_tip_versamento = NULL WHERE nr_ricevuta = 8"_s);
    QCOMPARE(Ricevute::ultimo(prova.db, 2025, 2025, {}), 8);
}

PROVA(TestRicevute)
#include "test_receipts.moc"
