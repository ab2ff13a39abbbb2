#include "registers/lists/choosers.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_register.h"

// The small windows in which one thing is picked: what they offer and hand back.
class TestScelte : public QObject
{
    Q_OBJECT

private slots:
    void istatDalCap();
    void classeDelComponente();
    void archivioDaTastiera();
    void esternoOEnte();
};

void TestScelte::istatDalCap()
{
    RegistroProva prova;
    Pilota scelta(prova.sessione, u"frmIstatByElenco", {.dati = ComuneCercato{u"BOLOGNA"_s, u"40100"_s}});
    const auto righe = [&](QStringView cap) {
        scelta.scrivi(u"txtCap", cap);
        scelta.premi(u"cmdRicerca");
        return scelta.righe(u"dbgElenco");
    };
    const int delCap = scelta.righe(u"dbgElenco");
    QCOMPARE(righe(u"4%"), 0); // typed text is only text
    QVERIFY(righe(u"40") > delCap);

    scelta.vaiA(u"dbgElenco", u"Comune", u"BOLOGNA"_s);
    QVERIFY(scelta.esito().dati.vuoti());
    scelta.premi(u"cmdOK1");
    QCOMPARE(scelta.esito().dati.come<ComuneTrovato>().codice, u"A944"_s);
}

void TestScelte::classeDelComponente()
{
    RegistroProva prova;
    using enum ClassiOfferte::Classe;
    Pilota scelta(prova.sessione, u"frmclasse",
                  {.classe = u"A"_s, .dati = ClassiOfferte{{ElencoSpeciale, Esterno, Ente}}});
    QCOMPARE(scelta.finestra()->findChildren<QPushButton *>().size(), 4); // with "Annulla"
    QCOMPARE(scelta.esito().classe, QString()); // closed without a choice
    scelta.premi(u"butTipoAnagr1");
    QCOMPARE(scelta.esito().classe, u"C"_s);
    QVERIFY(scelta.esito().elencoSpeciale);
}

void TestScelte::archivioDaTastiera()
{
    RegistroProva prova;
    for (const bool speciale : {false, true}) {
        Controfigura ricerca(u"frm00", Passaggio{.cdMatr = 7, .confermato = true});
        Pilota scelta(prova.sessione, u"scegli");
        if (speciale)
            scelta.tasto(Qt::Key_Tab);
        scelta.tasto(Qt::Key_Return);
        QCOMPARE(scelta.esito().cdMatr, 7);
        QCOMPARE(ricerca.ricevuto().elencoSpeciale, speciale);
    }
}

void TestScelte::esternoOEnte()
{
    RegistroProva prova;
    prova.db.eseguiTutti(
        u"INSERT INTO simpatizzante (cd_matr, ds_cognome, ds_nome, ds_indirizzo_ab, ds_localita_ab, "
        "ds_indirizzo_st, ds_localita_st) VALUES (5, 'ROSSI', 'ANNA', 'VIA PO', 'IMOLA', 'VIA ROMA', ' ');"
        "INSERT INTO enti (cd_ente, ds_ente) VALUES (7, 'COMUNE')"_s);
    Pilota esterno(prova.sessione, u"frmRicerca", {.classe = u"S"_s});
    QCOMPARE(esterno.cella(u"dbgElenco", 0, u"indirizzo"), u"VIA PO"_s);
    esterno.apriRiga(u"dbgElenco", 0);
    QCOMPARE(esterno.esito().cdMatr, 5);
    Pilota ente(prova.sessione, u"frmRicerca", {.classe = u"E"_s});
    ente.premi(u"cmdSeleziona");
    QCOMPARE(ente.esito().cdMatr, 7);
}

PROVA(TestScelte)
#include "test_choosers.moc"
