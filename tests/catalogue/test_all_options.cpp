/*
 * Measures how wide two search windows become when many options are on at once, in two editions.
 * The options, the second register and the session's values are set before each window is opened;
 * then its buttons unfold the further fields, and only after that is the width taken.
 */
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/style.h"

// The sample has few options on. The searches, whose rows grow with each of them, must fit the screen with all.
class TestTutteLeOpzioni : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { impostaStile(*qApp, Cartelle::di({}).dati); }
    void leRicercheStannoNelloSchermo_data();
    void leRicercheStannoNelloSchermo();
};

void TestTutteLeOpzioni::leRicercheStannoNelloSchermo_data()
{
    QTest::addColumn<QString>("edizione");
    for (const char *edizione : {"DORVALIS", "SOLVARIS"})
        QTest::newRow(edizione) << edizione;
}

void TestTutteLeOpzioni::leRicercheStannoNelloSchermo()
{
    QFETCH(QString, edizione);
    RegistroProva prova(edizione);
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    for (const QString &opzione : {u"SelezioneSorteggio"_s, u"AlboOnore"_s, u"OperazioniMultiple"_s, u"PecQza04"_s})
        prova.impostazioni.ScriviByNome(opzione, u"1"_s);
    prova.impostazioni.ScriviByNome(u"AttivitaAggiuntiva1"_s, u"1"_s, u"Autocertificazione"_s);
    prova.db.esegui(u"INSERT INTO tb_collegio_setup (nr_albo, ds_collegio) VALUES (2, 'Registro degli odontoiatri')"_s);
    // The session is told of the second register by hand, to agree with the row just inserted.
    prova.sessione.collegio.numeroAlbi = 2;
    prova.sessione.collegio.idCliente = 5;
    prova.sessione.assistenza = true;
    for (const QString &nome : {u"frmRicAlbo"_s, u"frm00"_s}) {
        Pilota finestra(prova.sessione, nome, {.operazione = u"I"_s});
        finestra.premi(u"cmdRicerca");
        finestra.premi(u"cmdAltriCampi");
        if (nome == u"frmRicAlbo")
            finestra.premi(u"cmdSelezioneAvanzata");
        // The larger of the actual width and the least width the contents ask for, so a window
        // squeezed below its needs fails too.
        QCOMPARE_LE(finestra.finestra()->minimumSizeHint().expandedTo(finestra.finestra()->size()).width(), 1350);
    }
}

PROVA(TestTutteLeOpzioni)
#include "test_all_options.moc"
