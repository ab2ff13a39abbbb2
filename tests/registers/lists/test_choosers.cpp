#include "core/window.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/grid.h"

// The small windows in which one thing is picked: what they offer and hand back.
class TestScelte : public QObject
{
    Q_OBJECT

private slots:
    void istatDalCap();
    void classeDelComponente();
    void esternoOEnte();
};

void TestScelte::istatDalCap()
{
    RegistroProva prova;
    const auto righe = [&](const QString &cap) {
        const auto finestra = Catalogo::crea(prova.sessione, u"frmIstatByElenco"_s, {.valori = {cap}}, nullptr);
        return finestra->findChild<Griglia *>()->righe();
    };
    QVERIFY(righe(u"400"_s) > righe(u"40100"_s));
    QCOMPARE(righe(u"4%"_s), 0); // typed text is only text

    const auto finestra = Catalogo::crea(prova.sessione, u"frmIstatByElenco"_s, {.valori = {u"40100"_s}}, nullptr);
    finestra->findChild<Griglia *>()->vaiA(u"Comune"_s, u"BOLOGNA"_s);
    QVERIFY(finestra->esito().testo.isEmpty());
    finestra->findChild<QPushButton *>(u"cmdOK1"_s)->click();
    QCOMPARE(finestra->esito().testo, u"A944"_s);
}

void TestScelte::classeDelComponente()
{
    RegistroProva prova;
    const auto finestra =
        Catalogo::crea(prova.sessione, u"frmclasse"_s, {.classe = u"A"_s, .valori = {1, 3, 4}}, nullptr);
    QCOMPARE(finestra->findChildren<QPushButton *>().size(), 3);
    QCOMPARE(finestra->esito().classe, QString()); // closed without a choice
    finestra->findChild<QPushButton *>(u"butTipoAnagr1"_s)->click();
    QCOMPARE(finestra->esito().classe, u"C"_s);
    QVERIFY(finestra->esito().elencoSpeciale);
}

void TestScelte::esternoOEnte()
{
    RegistroProva prova;
    prova.db.eseguiTutti(
        u"INSERT INTO simpatizzante (cd_matr, ds_cognome, ds_nome, ds_indirizzo_ab, ds_localita_ab, "
        "ds_indirizzo_st, ds_localita_st) VALUES (5, 'ROSSI', 'ANNA', 'VIA PO', 'IMOLA', 'VIA ROMA', ' ');"
        "INSERT INTO enti (cd_ente, ds_ente) VALUES (7, 'COMUNE')"_s);
    const auto esterno = Catalogo::crea(prova.sessione, u"frmRicerca"_s, {.classe = u"S"_s}, nullptr);
    QCOMPARE(esterno->findChild<Griglia *>()->corrente()->testo(u"indirizzo"), u"VIA PO"_s);
    emit esterno->findChild<Griglia *>()->scelta();
    QCOMPARE(esterno->esito().cdMatr, 5);
    const auto ente = Catalogo::crea(prova.sessione, u"frmRicerca"_s, {.classe = u"E"_s}, nullptr);
    emit ente->findChild<Griglia *>()->scelta();
    QCOMPARE(ente->esito().cdMatr, 7);
}

PROVA(TestScelte)
#include "test_choosers.moc"
