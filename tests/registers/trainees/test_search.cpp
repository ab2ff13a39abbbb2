#include "platform/values/files.h"
#include "registers/lists/requests.h"
#include "registers/lists/trainee_choice.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "trainee_fixture.h"

// Qt Test runs the private slots as separate tests. Because the class carries Q_OBJECT and lives
// in a source file, the moc include at the end is required for it to link.
class TestRicercaPraticanti : public QObject
{
    Q_OBJECT

private slots:
    // Qt Test pairs this slot with criteri() through the _data suffix and calls it first to build
    // the table; renaming one without the other breaks the link.
    void criteri_data();
    void criteri();
    void cassaMaiSalvata();
    void datiInformativi();
    void accodaEImposta();
    void sceglie();
    void passaLElenco();
    void restaSulPraticanteAperto();
    void esportaCerpa();
    void listaPerLaDomanda();
    void praticantiDelTitolare();
};

namespace {

// Shared seed whose exact values the expected strings depend on. Surname order gives 3, 2, -1, 1,
// and -1 shows as "Esterno" in the number column. Changing a name, date or flag here shifts
// results in several tests.
struct Registro : RegistroPraticanti
{
    Registro() : RegistroPraticanti(u"LUMERADO"_s)
    {
        impostazioni.ScriviByNome(u"RelazioniSemestraliPraticanti"_s, u"1"_s);
        praticante(1, u"ROSSI"_s,
                   {{u"cd_fiscale"_s, u"RSS1"_s}, {u"ds_com_res"_s, u"IMOLA"_s}, {u"fl_relaz2"_s, true}});
        praticante(2, u"D'AMICO"_s, {{u"ds_nome"_s, u"ANNA"_s}, {u"cd_cap_res"_s, u"40026"_s}, {u"iscr_cassa"_s, 0}});
        praticante(3, u"BIANCHI"_s, {{u"cd_stato_corr"_s, u"FP"_s}, {u"dt_fine_pratica"_s, giorno("16/07/2021")}});
        praticante(-1, u"DIRETTO"_s, {{u"cd_stato_corr"_s, u"NI"_s}, {u"fl_esito_esame"_s, true}});
        praticante(-2, u"ASPIRANTE"_s, {{u"cd_stato_corr"_s, {}}, {u"cd_domanda"_s, true}});
        evento(1, {u"IS"_s, u"TR"_s, giorno("01/02/2020"), giorno("03/02/2020")});
        // Shares fiscal code RSS1 with trainee 1, which lets the cmbIscrAlbo rows tell 1 apart
        // from 2 and 3.
        iscritto(u"ROSSI"_s, u"MARIO"_s, {{u"cd_fiscale"_s, u"RSS1"_s}});
        // Trainee 3 must already exist, since the UPDATE only changes an existing row. The exam
        // rows are deliberately crossed: 3 failed exam 1 but passed exam 2, while 1 passed exam 1.
        // Asking for exam 1 with "Promosso" must therefore give only 1, which proves that both
        // conditions are tested on the same exam row.
        db.eseguiTutti(
            u"INSERT INTO tb_requisiti_prat VALUES (7, 'Laurea');"
            "UPDATE praticante SET cd_requisito = 7, fl_rivista = 1, ds_sessione_esame = '100% 2021', "
            "dt_nascita = '1999-05-05', dt_iscrizione = '2020-03-01', dt_inizio_pratica = '2020-04-01' WHERE cd_matr = "
            "3;"
            "INSERT INTO esami_abilitazione (ID, Descrizione, DataEsame) VALUES (1, 'Prima', '2021-10-20'), "
            "(2, 'Seconda', '2022-10-20');"
            "INSERT INTO esami_abilitazione_praticanti (ID_esami_abilitazione, cd_matr, dt_invito_esame, "
            "dt_invio_richiesta, cd_promosso) VALUES (1, 3, NULL, '2021-07-01', 'N'), (2, 3, NULL, NULL, 'S'), "
            "(1, 1, '2021-06-01', NULL, 'S');"
            "INSERT INTO tb_altri_dati_prat VALUES ('DI', 1, 0, 'Lingue'), ('DI', 1, 1, 'Inglese'), "
            "('DI', 1, 2, 'Tedesco'), ('ZZ', 1, 0, 'Altro');"
            "INSERT INTO altri_dati_prat VALUES (1, 'DI', 1, 1, NULL), (1, 'DI', 1, 2, NULL), (2, 'DI', 1, 2, NULL)"_s);
    }
};

// Returns the numbers in display order, so callers check sorting too. An empty grid gives an empty
// string.
QString cerca(Pilota &ricerca)
{
    ricerca.premi(u"C3DRicerca");
    return ricerca.colonna(u"GrdPrat", u"cd_matr").join(u' ');
}

} // namespace

void TestRicercaPraticanti::criteri_data()
{
    QTest::addColumn<QString>("trovati");
    // The row's name is what the user does: "=" types, ":" chooses, a name alone is ticked.
    const std::pair<const char *, const char *> casi[]{
        {"chkTutti", "3 2 Esterno 1"},
        {"chkNonIscritti", "Esterno"},
        {"optOrdinamento:Matricola", "1 2 3"},
        {"Cognome=d'a ", "2"},
        {"Cognome=%", ""},
        {"Nome=an", "2"},
        {"Codice_Fiscale=rss", "1"},
        {"Citta=imo", "1"},
        {"Cap=400", "2"},
        {"nr_iscrizione=3", "3"},
        {"Sessione=100%", "3"},
        {"chkTutti;cmbEsame:Superato", "Esterno"},
        {"rdata:Praticante in fine pratica", "3"},
        {"ricdata0=01/01/2030", "3 2 1"},
        {"rdata:Praticante iscritto;ricdata1=01/02/2020", "2 1 1"},
        {"rdata:Praticante iscritto;ricdata0=11/01/2020", "1"},
        {"rdata:Praticante iscritto;ricdata0=11/01/2020;ricdata1=01/02/2020;optTipoData:Decorrenza", "2 1"},
        {"ricdata2=16/07/2021;ricdata3=16/07/2021", "3"},
        {"ricdata5=05/05/1999", "3"},
        {"ricdata7=29/02/2020", "2 1"},
        {"ricdata8=01/04/2020", "3"},
        {"chkRivista", "3"},
        {"cmbRequisiti:Laurea", "3"},
        {"cmbIscrCassa:Non Iscritto", "2"},
        {"cmbIscrAlbo:Iscritto ", "1"},
        {"cmbIscrAlbo:Non iscritto", "3 2"},
        {"chkSemestre2", "1"},
        {"chkIncludi2", "3 2"},
        {"cmbEsameAbilitazione:20/10/2021 - Prima;cmbPromosso:Promosso", "1"},
        {"cmbInvito:Non inviata", "3"},
        {"cmbRichiesta:Non ricevuta", "3 1"},
        {"chkAsteriscati", "3"},
    };
    for (const auto &[passi, trovati] : casi)
        QTest::newRow(passi) << QString::fromUtf8(trovati);
}

void TestRicercaPraticanti::criteri()
{
    // Only the expected result is fetched; the steps come from the row's name, so editing a name
    // changes what the test does.
    QFETCH(QString, trovati);
    Registro prova;
    Pilota ricerca(prova.sessione, u"RicPrat", {.operazione = u"I"_s});
    for (const QString &passo : QString::fromUtf8(QTest::currentDataTag()).split(u';')) {
        // The equals sign is tested before the colon, so a step containing both is typed rather
        // than chosen. Each value is everything after the first separator, which keeps trailing
        // spaces such as the one in "Iscritto ".
        if (passo.contains(u'='))
            ricerca.scrivi(passo.section(u'=', 0, 0), passo.section(u'=', 1));
        else if (passo.contains(u':'))
            ricerca.scegli(passo.section(u':', 0, 0), passo.section(u':', 1));
        else
            ricerca.spunta(passo);
    }
    QCOMPARE(cerca(ricerca), trovati);
    // A search that finds something must stay silent; an empty one must show exactly this message.
    QCOMPARE(prova.dialogo.detti().join(u' '),
             trovati.isEmpty() ? u"Nessun elemento soddisfa la ricerca!"_s : QString());
}

void TestRicercaPraticanti::cassaMaiSalvata()
{
    // Uses the bare fixture so that only these three trainees exist. An unset iscr_cassa and a
    // stored 2 both count as "Sconosciuto", while 0 does not, hence "1 2".
    RegistroPraticanti prova(u"LUMERADO"_s);
    prova.praticante(1, u"MAI"_s);
    prova.praticante(2, u"SALVATA"_s, {{u"iscr_cassa"_s, 2}});
    prova.praticante(3, u"NON ISCRITTA"_s, {{u"iscr_cassa"_s, 0}});
    Pilota ricerca(prova.sessione, u"RicPrat", {.operazione = u"I"_s});
    ricerca.scegli(u"cmbIscrCassa", u"Sconosciuto");
    QCOMPARE(cerca(ricerca), u"1 2"_s);
}

void TestRicercaPraticanti::datiInformativi()
{
    Registro prova;
    Pilota ricerca(prova.sessione, u"RicPrat");
    auto *albero = ricerca.trova<QTreeWidget>(u"tvwDI");
    QCOMPARE(albero->topLevelItem(1)->text(0), u"Scheda ZZ"_s);
    // Ticks Inglese and Tedesco. Trainee 1 has both and trainee 2 only Tedesco, so the default
    // combination gives 1, "Or" gives "2 1", and excluding the matches leaves 3.
    for (const int lingua : {0, 1})
        albero->topLevelItem(0)->child(0)->child(lingua)->setCheckState(0, Qt::Checked);
    QCOMPARE(cerca(ricerca), u"1"_s);
    ricerca.scegli(u"cmbAndOr", u"Or");
    QCOMPARE(cerca(ricerca), u"2 1"_s);
    ricerca.scegli(u"optIncludiEscludi", u"Non corrispondono ai criteri di ricerca");
    QCOMPARE(cerca(ricerca), u"3"_s);
    ricerca.premi(u"C3DImposta");
    QCOMPARE(cerca(ricerca), u"3 2 1"_s);
}

void TestRicercaPraticanti::accodaEImposta()
{
    Registro prova;
    Pilota ricerca(prova.sessione, u"RicPrat");
    ricerca.scrivi(u"Cognome", u"ROSSI");
    QCOMPARE(cerca(ricerca), u"1"_s);
    QCOMPARE(ricerca.cella(u"GrdPrat", 0, u"stato"), u"Prima iscrizione"_s);
    // With this ticked, the reset clears the criteria but keeps the rows and the tick itself. The
    // next search finds 3, 2 and 1, skips the 1 already listed and appends the others, giving "1 3
    // 2".
    ricerca.spunta(u"chkRicercaAdd");
    ricerca.premi(u"C3DImposta");
    QCOMPARE(cerca(ricerca), u"1 3 2"_s);
    // Repeating the search adds nothing new, which is what raises the "già selezionate" message
    // checked below.
    QCOMPARE(cerca(ricerca), u"1 3 2"_s);
    // 31 February does not exist: the search is refused, the grid stays as it was and focus
    // returns to the field.
    ricerca.scrivi(u"ricdata4", u"31/02/2020");
    QCOMPARE(cerca(ricerca), u"1 3 2"_s);
    QCOMPARE(prova.dialogo.detti(),
             QStringList({u"Informazioni già selezionate"_s, u"Data non corretta!\nCampo: Data di Nascita, dal"_s}));
    QCOMPARE(ricerca.fuoco(), u"ricdata4"_s);
    ricerca.spunta(u"chkRicercaAdd", false);
    ricerca.premi(u"C3DImposta");
    QCOMPARE(ricerca.righe(u"GrdPrat"), 0);
    QVERIFY(!ricerca.visibile(u"ButStampa") && !ricerca.attivo(u"mnuExportCerpa"));
}

void TestRicercaPraticanti::sceglie()
{
    Registro prova;
    Controfigura delibera(u"delibpra");
    Controfigura certificati(u"frm04");
    // Opens a fresh search for each case and returns the confirmed number, or 0 if nothing was
    // confirmed, along with whether the form is still open.
    const auto scegli = [&prova](const Passaggio &apertura, int riga) {
        Pilota ricerca(prova.sessione, u"RicPrat", apertura);
        cerca(ricerca);
        ricerca.apriRiga(u"GrdPrat", riga);
        return std::pair(ricerca.esito().confermato ? ricerca.esito().cdMatr : 0, ricerca.aperta());
    };
    QCOMPARE(scegli({.operazione = u"X"_s}, 2), std::pair(-1, false));
    // The IS filter drops trainee 3, whose state is FP, so row 0 is trainee 2 instead.
    QCOMPARE(scegli({.operazione = u"GQ"_s, .dati = PraticantiCercati{u"IS"_s}}, 0), std::pair(2, false));
    QCOMPARE(scegli({.operazione = u"IP"_s}, 1), std::pair(1, false));
    QCOMPARE(delibera.ricevuto().operazione + delibera.ricevuto().nominativo, u"IPROSSI MARIO"_s);
    QCOMPARE(scegli({.operazione = u"CP"_s}, 0), std::pair(3, true));
    QCOMPARE(certificati.ricevuto().classe, u"P"_s);
}

void TestRicercaPraticanti::passaLElenco()
{
    Registro prova;
    // One row belongs to another user and one to BANCO. The later "9 3 1" shows that only BANCO's
    // old row is replaced and ALTRA's 9 survives.
    prova.db.esegui(u"INSERT INTO tmp_prat (username, matricola) VALUES ('ALTRA', 9), ('BANCO', 8)"_s);
    Controfigura etichette(u"frmetic");
    Controfigura scarico(u"frmUnloadDataPrat");
    Controfigura multiple(u"frmStampeMultiple");
    Pilota ricerca(prova.sessione, u"RicPrat");
    cerca(ricerca);
    ricerca.seleziona(u"GrdPrat", {1, 2});
    ricerca.premi(u"butEtic");
    QCOMPARE(etichette.ricevuto().classe, u"P"_s);
    QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().chiavi, QList({2, 1}));

    // The handler is registered before the button press that opens the form. Unticking index 1 of
    // 3, 2, 1 removes trainee 2, and the remaining pair replaces the rows highlighted earlier.
    ricerca.quandoSiApre(u"frmSelezioneAvanzata", [](Pilota &avanzata) {
        avanzata.segna(u"lstElenco", 1, false);
        avanzata.premi(u"cmdPulsanti3");
    });
    ricerca.premi(u"cmdSelezioneAvanzata");
    QCOMPARE(ricerca.testo(u"selezionati"), u"2"_s);
    ricerca.premi(u"cmdUnloadData");
    QCOMPARE(prova.testi(u"SELECT matricola FROM tmp_prat ORDER BY rowid"_s).join(u' '), u"9 3 1"_s);
    ricerca.premi(u"cmdStampeMultiple");
    QCOMPARE(prova.testi(u"SELECT cd_matr FROM tmp_rag ORDER BY rowid"_s).join(u' '), u"3 1"_s);

    // Nothing opens over somebody else's selection.
    prova.db.eseguiTutti(
        u"CREATE TEMP TRIGGER guasto BEFORE INSERT ON tmp_prat BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    ricerca.premi(u"cmdUnloadData");
    QCOMPARE(scarico.aperture(), 1);
    QCOMPARE(prova.dialogo.detti().size(), 1);
}

void TestRicercaPraticanti::restaSulPraticanteAperto()
{
    Registro prova;
    Controfigura scheda(u"frm12");
    Pilota ricerca(prova.sessione, u"RicPrat", {.operazione = u"I"_s});
    cerca(ricerca);
    ricerca.apriRiga(u"GrdPrat", 1);
    QCOMPARE(scheda.ricevuto().cdMatr, 2);
    // Opening row 1 must leave the cursor there, so Down reaches row 2, trainee 1. If the cursor
    // fell back to row 0, Down would open trainee 2 again.
    ricerca.tasto(Qt::Key_Down);
    ricerca.tasto(Qt::Key_Return);
    QCOMPARE(scheda.ricevuto().cdMatr, 1);
}

void TestRicercaPraticanti::esportaCerpa()
{
    Registro prova;
    const QTemporaryDir cartella;
    // Trainee -1 gets the same data but is not among the rows this search finds, so it is neither
    // exported nor counted. Trainees 3 and 1 make up the two exclusions.
    prova.db.esegui(u"UPDATE praticante SET cd_sesso = 'F', dt_nascita = '1999-05-04', ds_luogo_nascita = 'IMOLA', "
                    "cd_prov_nascita = 'BO' WHERE cd_matr IN (2, -1)"_s);
    Pilota ricerca(prova.sessione, u"RicPrat");
    cerca(ricerca);
    // The file name and the answer are supplied before the press, because the export asks for them
    // while it runs.
    prova.dialogo.scrivi(cartella.filePath(u"cerpa.txt"_s));
    prova.dialogo.rispondi(Risposta::Si);
    ricerca.premi(u"mnuExportCerpa");
    QCOMPARE(leggiFile(cartella.filePath(u"cerpa.txt"_s)), ";D'AMICO;ANNA;F;04/05/1999;;IMOLA;BO\r\n"_ba);
    QVERIFY(prova.dialogo.detti().back().startsWith(u"Nominativi esclusi dal file: 2."));
}

void TestRicercaPraticanti::listaPerLaDomanda()
{
    Registro prova;
    Pilota attuali(prova.sessione, u"FrmLPrat");
    QCOMPARE(attuali.colonna(u"GrdPrat", u"cd_matr").join(u' '), u"3 2 1"_s);
    Pilota lista(prova.sessione, u"FrmLPrat", {.operazione = u"RP"_s});
    // With RP the list narrows to 3 and -1, so confirming row 1 returns -1: a negative number is a
    // valid choice.
    QCOMPARE(lista.colonna(u"GrdPrat", u"stato"), QStringList({u"Fine Pratica"_s, u"Esame Superato"_s}));
    lista.vaiA(u"GrdPrat", 1);
    lista.premi(u"conferma");
    QVERIFY(lista.esito().confermato);
    QCOMPARE(lista.esito().cdMatr, -1);
}

void TestRicercaPraticanti::praticantiDelTitolare()
{
    Registro prova;
    // 3 - cd_matr swaps trainees 1 and 2: trainee 2 goes to professional 1 and trainee 1 to
    // professional 2. The second UPDATE must follow, since it overrides the first for trainee 3.
    prova.db.eseguiTutti(
        u"UPDATE praticante SET cd_classe_prof = 'C', cd_matr_prof = 3 - cd_matr;"
        "UPDATE praticante SET cd_classe_prof = 'S', cd_matr_prof = 1, cd_stato_corr = 'PD' WHERE cd_matr = 3;"
        "INSERT INTO status_prof_praticante (cd_matr, progressivo, cd_classe_prof, cd_matr_prof) "
        "VALUES (1, 1, 'C', 1), (1, 2, 'C', 1)"_s);
    const Controfigura etichette(u"frmetic");
    const Controfigura stampa(u"pratsta");
    Pilota iscritto(prova.sessione, u"frm13", {.classe = u"C"_s, .cdMatr = 1});
    QCOMPARE(iscritto.colonna(u"Grid1", u"cd_matr").join(u' '), u"2"_s);
    iscritto.spunta(u"chkCambiStudio");
    // Past placements add trainee 1 once per history row, hence "2 1 1". Labels and printing then
    // take each trainee once, giving 2 and 1.
    QCOMPARE(iscritto.colonna(u"Grid1", u"cd_matr").join(u' '), u"2 1 1"_s);
    iscritto.premi(u"ButEticTot");
    QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().chiavi, QList({2, 1}));
    iscritto.premi(u"ButStampa");
    QCOMPARE(prova.testi(u"SELECT matricola FROM tmp_prat ORDER BY rowid"_s).join(u' '), u"2 1"_s);
    Pilota esterno(prova.sessione, u"frm13", {.classe = u"S"_s, .cdMatr = 1});
    QCOMPARE(esterno.colonna(u"Grid1", u"cd_matr").join(u' '), u"3"_s);
    QCOMPARE(esterno.colonna(u"Grid1", u"stato"), QStringList{u"Sospeso"_s});
    Pilota nessuno(prova.sessione, u"frm13", {.classe = u"S"_s, .cdMatr = 9});
    // The whole message list is compared, so this also proves that the two earlier lists opened
    // without any message.
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Non risultano iscritti praticanti presso questa persona"_s});
    QVERIFY(!nessuno.attivo(u"ButStampa"));
}

PROVA(TestRicercaPraticanti)
#include "test_search.moc"
