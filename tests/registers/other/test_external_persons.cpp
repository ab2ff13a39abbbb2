#include "other_fixture.h"
#include "platform/database/locks.h"
#include "platform/values/files.h"
#include "registers/lists/requests.h"
#include "registers/other/external/external_persons.h"
#include "registers/other/external/external_prints.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/stand_in.h"
#include "support/test_main.h"

class TestEsterni : public QObject
{
    Q_OBJECT

private slots:
    void rifiutiInOrdine();
    void modificaESuoiPraticanti();
    void eliminazione();
    void ricerca();
    void scelta();
    void esportazioni();
    void stampaPersonalizzata();
    void enti();
};

void TestEsterni::rifiutiInOrdine()
{
    RegistroAltri prova;
    prova.esterno(1, u"D'AMICO"_s);
    prova.db.esegui(
        u"INSERT INTO etichette_prenotate (progressivo, classe, cd_matr) VALUES (1, 'S', 2), (2, 'C', 3)"_s);
    Pilota scheda(prova.sessione, u"frmSimp");
    const auto rifiuta = [&] {
        scheda.premi(u"cmdConferma");
        return prova.dialogo.detti().join(u'|');
    };
    scheda.premi(u"cmdNuovo");
    QCOMPARE(rifiuta(), u"Il cognome è obbligatorio !"_s);
    scheda.scrivi(u"FldDs_cognome", u"d'amico");
    QCOMPARE(rifiuta(), u"Il nome è obbligatorio !"_s);
    scheda.scrivi(u"FldDs_nome", u"eva");
    scheda.scrivi(u"sesso", u"x");
    QCOMPARE(rifiuta(), u"Sesso : valori ammessi F oppure M|Titolo non presente in tabella !"_s);
    scheda.scegli(u"CmbTitolo", u"Dott.ssa");
    scheda.scegli(u"Corri", u"Presso lo studio");
    QCOMPARE(rifiuta(), u"L'indirizzo dello studio non e' indicato!"_s);
    scheda.scegli(u"Corri", u"Presso l'abitazione");
    scheda.scrivi(u"FldDs_indirizzoAb", u"via emilia 1");
    QCOMPARE(rifiuta(), u"Il comune dell'abitazione non e' indicato!"_s);
    scheda.scrivi(u"FldDs_comuneAb", u"imola");
    QCOMPARE(rifiuta(), u"Il tipo di spedizione e' obbligatorio!"_s);
    scheda.scegli(u"Spedizione", u"Email");
    QCOMPARE(rifiuta(), u"Non è stato inserito nessun indirizzo di posta elettronica!"_s);
    scheda.scrivi(u"FldDs_legalmail", u"eva@pec.example");
    scheda.scrivi(u"FldDtAbil", u"31/02/2020");
    QCOMPARE(rifiuta(), u"Data Abilitazione non corretta"_s);
    scheda.scrivi(u"FldDtAbil", u"");
    QCOMPARE(rifiuta(), u"Questo Esterno è già presente in archivio !"_s);

    scheda.scrivi(u"FldDs_nome", u"ada");
    scheda.scrivi(u"FldCd_fiscale", u"errato");
    scheda.scegli(u"altrialbi", u"Avvocati");
    scheda.scrivi(u"FldNr_iscrizione", u"42");
    QCOMPARE(rifiuta(), u"Attenzione, il codice fiscale non è corretto!"_s); // only a warning
    QCOMPARE(scheda.testo(u"FldCd_matr"), u"3"_s); // a label still names the 2
    QCOMPARE(scheda.testo(u"FldNr_iscrizione"), u"000000042"_s);
    QCOMPARE(prova.testo(u"SELECT cd_classe || fl_recapito_pr || ds_localita_Ab || cd_albo || ds_albo "
                         "FROM simpatizzante WHERE cd_matr = 3"_s),
             u"S1IMOLA5Avvocato"_s);
    QCOMPARE(scheda.testo(u"lblNumRec"), u"2 esterni trovati"_s);
}

void TestEsterni::modificaESuoiPraticanti()
{
    RegistroAltri prova;
    prova.esterno(1, u"BRUNI"_s);
    prova.esterno(2, u"VERDI"_s);
    prova.db.esegui(u"INSERT INTO praticante (cd_matr, cd_classe_prof, cd_matr_prof, cd_stato_corr) "
                    "VALUES (1, 'S', 2, 'IS'), (2, 'S', 2, 'FP'), (3, 'S', 1, 'IS')"_s);
    Database altra(prova.db.percorso());
    altra.impostaPostazione({u"LUCIA"_s, u"SPORTELLO"_s});
    Pilota scheda(prova.sessione, u"frmSimp");
    scheda.apriRiga(u"dbgRicerca", 1);
    scheda.vaiA(u"dbgRicerca", 0);
    QCOMPARE(scheda.testo(u"FldDs_cognome"), u"BRUNI"); // the person in hand is that of the current row
    scheda.apriRiga(u"dbgRicerca", 1);
    {
        const BloccoRecord blocco(altra, u"simpatizzante"_s, 2);
        scheda.premi(u"cmdModifica");
        QCOMPARE(prova.dialogo.detti().filter(u"LUCIA"_s).filter(u"SPORTELLO"_s).size(), 1);
    }
    scheda.premi(u"cmdModifica");
    QVERIFY_THROWS_EXCEPTION(RecordInUso, BloccoRecord(altra, u"simpatizzante"_s, 2));
    scheda.scrivi(u"FldDs_indirizzoSt", u"via nuova 3");
    prova.dialogo.rispondi(Risposta::Si);
    scheda.premi(u"cmdConferma");
    QCOMPARE(prova.dialogo.detti().last(), u"Modifiche apportate correttamente ai praticanti!"_s);
    QCOMPARE(prova.testo(u"SELECT group_concat(cd_matr) FROM praticante WHERE ds_ind_studio_prof = 'VIA NUOVA 3'"_s),
             u"1"_s);
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM simpatizzante WHERE cd_matr = 2 AND nr_iscrizione IS NULL"_s));
}

void TestEsterni::eliminazione()
{
    for (const QString &edizione : {u"TESSAVORNE"_s, u"COLLEGIO"_s}) {
        RegistroAltri prova(edizione);
        prova.esterno(1, u"BRUNI"_s);
        prova.gruppo(1, u"PARCELLE"_s);
        prova.componente(1, u"C"_s, 1);
        prova.db.eseguiTutti(
            u"INSERT INTO praticante (cd_matr, cd_classe_prof, cd_matr_prof) VALUES (1, 'S', 1);"
            "INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito) VALUES ('S', 1, 1), ('P', 1, 1);"
            "INSERT INTO etichette_prenotate (progressivo, classe, cd_matr) VALUES (1, 'S', 1), (2, 'C', 1), (5, 'E', 1)"_s);
        Pilota scheda(prova.sessione, u"frmSimp");
        scheda.apriRiga(u"dbgRicerca", 0);
        QVERIFY(scheda.visibile(u"lab"));
        if (edizione == u"TESSAVORNE") {
            scheda.premi(u"cmdElimina");
            QCOMPARE(prova.dialogo.detti(),
                     QStringList{u"Attenzione, l'Esterno è utilizzato come professionista sui Praticanti!"_s});
            continue;
        }
        prova.dialogo.rispondi(Risposta::Si);
        scheda.premi(u"cmdElimina");
        QCOMPARE(scheda.righe(u"dbgRicerca"), 0);
        QCOMPARE(scheda.testo(u"FldDs_cognome"), QString());
        QCOMPARE(prova.testo(u"SELECT group_concat(cd_classe) FROM altri_recapiti"_s), u"P"_s);
        QCOMPARE(prova.testo(u"SELECT group_concat(progressivo || classe) "
                             "FROM (SELECT * FROM etichette_prenotate ORDER BY progressivo)"_s),
                 u"1C,2E"_s);
    }
}

void TestEsterni::ricerca()
{
    RegistroAltri prova;
    prova.esterno(1, u"D'ANGELO"_s, {{u"cd_provincia_St"_s, u"MI"_s}});
    prova.esterno(2, u"D'AMICO"_s, {{u"cd_provincia_St"_s, u"MI"_s}});
    prova.esterno(3, u"D'ALBA"_s, {{u"cd_provincia_St"_s, u"MO"_s}});
    prova.solaLettura();
    Controfigura etichette(u"frmetic");
    Pilota scheda(prova.sessione, u"frmSimp");
    QVERIFY(!scheda.attivo(u"cmdNuovo"));
    scheda.premi(u"cmdRicerca");
    scheda.scrivi(u"FldDs_cognome", u"%");
    scheda.premi(u"cmdConferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u" Nessun elemento trovato "_s});
    QVERIFY(!scheda.attivo(u"FldDs_cognome") && scheda.testo(u"FldDs_cognome").isEmpty());

    scheda.premi(u"cmdRicerca");
    scheda.tasto(Qt::Key_Escape);
    QVERIFY(scheda.aperta() && !scheda.attivo(u"cmdConferma"));

    scheda.premi(u"cmdRicerca");
    scheda.scrivi(u"FldDs_cognome", u"d'a");
    scheda.digita(u"FldCd_provinciaSt", u"mi");
    scheda.quandoSiApre(u"frmlsimp", [](Pilota &lista) {
        lista.premi(u"ButEticTot");
        lista.apriRiga(u"GrdSimp", 1);
    });
    scheda.tasto(Qt::Key_Return);
    QCOMPARE(etichette.ricevuto().classe, u"S"_s);
    QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().chiavi, QList({2, 1}));
    QCOMPARE(scheda.testo(u"FldCd_matr"), u"1"_s);
    QVERIFY(!scheda.attivo(u"cmdModifica") && !scheda.attivo(u"cmdElimina"));
}

void TestEsterni::scelta()
{
    RegistroAltri prova;
    prova.esterno(1, u"BRUNI"_s);
    prova.esterno(2, u"VERDI"_s, {{u"fl_professionista"_s, true}});
    {
        Pilota scheda(prova.sessione, u"frmSimp", {.operazione = u"PR"_s});
        scheda.premi(u"cmdRicerca");
        scheda.scrivi(u"FldDs_cognome", u"bruni");
        scheda.premi(u"cmdConferma"); // she is no professional
        QVERIFY(scheda.aperta());
        scheda.premi(u"cmdRicerca");
        scheda.quandoSiApre(u"frmlsimp", [](Pilota &lista) { lista.apriRiga(u"GrdSimp", 0); });
        scheda.premi(u"cmdConferma");
        QVERIFY(!scheda.aperta() && scheda.esito().confermato);
        QCOMPARE(scheda.esito().cdMatr, 2);
    }
    Pilota scheda(prova.sessione, u"frmSimp", {.operazione = u"CS"_s});
    scheda.premi(u"cmdNuovo");
    scheda.scrivi(u"FldDs_cognome", u"neri");
    scheda.scrivi(u"FldDs_nome", u"ugo");
    scheda.scegli(u"CmbTitolo", u"Ing.");
    scheda.scegli(u"Spedizione", u"Posta");
    scheda.premi(u"cmdConferma");
    QCOMPARE(scheda.testo(u"FldCd_matr"), u"3"_s);
    QVERIFY(!scheda.attivo(u"cmdModifica") && !scheda.attivo(u"cmdElimina"));
    scheda.chiudi();
    QVERIFY(!scheda.esito().confermato); // saved, but not chosen
}

void TestEsterni::esportazioni()
{
    RegistroAltri prova;
    prova.esterno(1, u"ALBI"_s,
                  {{u"fl_recapito_pr"_s, u"1"_s}, {u"cd_cap_Ab"_s, u"00100"_s}, {u"dt_nascita"_s, QDate(1970, 5, 4)}});
    prova.esterno(2, u"BRUNI"_s,
                  {{u"fl_recapito_pr"_s, u"2"_s}, {u"ds_indirizzo_St"_s, u"VIA PO"_s}, {u"cd_cap_St"_s, u"40100"_s}});
    prova.esterno(3, u"CONTI"_s);
    prova.esterno(4, u"DINI"_s, {{u"cd_cap_Ab"_s, u"11111"_s}});
    prova.db.esegui(u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, cd_cap, "
                    "flg_invio_corr) VALUES ('S', 1, 1, 'VIA', '1', 1), ('S', 3, 1, 'VIA', '20100', 1), "
                    "('P', 4, 1, 'VIA', '2', 1)"_s);
    Pilota lista(prova.sessione, u"frmlsimp");
    const QString file = prova.salvaCome(u"esterni.xls"_s);
    lista.premi(u"butEsporta");
    QCOMPARE(prova.dialogo.detti().last(), u"Esportazione terminata correttamente!"_s);
    const Foglio foglio = foglioDi(file, "Esterni");
    QCOMPARE(foglio.colonne.size(), 40);
    QStringList dove;
    for (size_t riga = 0; riga < foglio.righe.size(); ++riga)
        dove << foglio.testo(riga, foglio.colonna(u"Corrispondenza")) + foglio.testo(riga, foglio.colonna(u"CapCorr"));
    QCOMPARE(dove.join(u'|'), u"Abitazione00100|Studio40100|Altro Recapito20100|Non Impostato"_s);
    QCOMPARE(foglio.data(0, foglio.colonna(u"Data Nascita")), QDate(1970, 5, 4));

    Esterni::esportaTutti(prova.db, file + u".xlsx"_s);
    const Foglio tutti = Foglio::leggi(file + u".xlsx"_s);
    QCOMPARE(tutti.testo(3, tutti.colonna(u"TxtSpedizione")), u"Posta"_s);

    const QByteArray prima = leggiFile(file);
    prova.db.esegui(u"ALTER TABLE titolo RENAME TO sparita"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, Esterni::esporta(prova.db, {1}, file));
    QCOMPARE(leggiFile(file), prima);
}

void TestEsterni::stampaPersonalizzata()
{
    RegistroAltri prova;
    prova.sessione.postazione = u"D'ANNA"_s;
    prova.esterno(1, u"ALBI"_s,
                  {{u"cd_cap_Ab"_s, u"10000"_s}, {u"cd_cap_St"_s, u"40200"_s}, {u"ds_ente"_s, u"ANAS"_s}});
    prova.esterno(2, u"BRUNI"_s, {{u"cd_cap_Ab"_s, u"20000"_s}, {u"cd_cap_St"_s, u"40100"_s}});
    prova.esterno(3, u"CONTI"_s);
    prova.db.esegui(u"INSERT INTO tmp_simp (username, matricola, nominativo) VALUES ('ALTRA', 3, 1)"_s);
    StampaEsterni::scegli(prova.sessione, {1, 2});
    Pilota stampa(prova.sessione, u"simpsta");
    const auto definisce = [&] {
        prova.dialogo.scrivi(u"L'indirizzario"_s);
        stampa.premi(u"ButNuovo");
        stampa.spunta(u"nominativo");
        stampa.spunta(u"ind_studio");
        stampa.premi(u"Butconferma");
    };
    definisce();
    definisce();
    QCOMPARE(prova.dialogo.detti().last(), u"Esiste già un prospetto di stampa con questo nome !"_s);
    stampa.premi(u"ButAnnulla");
    QVERIFY(!stampa.attivo(u"ButStampa"));

    stampa.scegli(u"cmbnome", u"L'indirizzario");
    stampa.scegli(u"sort01", u"Per C.A.P.");
    stampa.spunta(u"Video", false);
    stampa.premi(u"ButStampa");
    const QString pagina = testoDelPdf(leggiFile(prova.dialogo.stampati().at(0).pdf)).simplified();
    QVERIFY2(pagina.contains(u"BRUNI EVA Studio 40100 ALBI EVA Studio 40200 Nominativi in elenco: 2"),
             qPrintable(pagina));

    stampa.premi(u"ButCancella");
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM tb_st_simpatizzante"_s));
    stampa.premi(u"Butconferma");
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM tb_st_simpatizzante"_s) && !stampa.spuntato(u"nominativo"));
    stampa.chiudi();
    QCOMPARE(prova.testo(u"SELECT group_concat(username) FROM tmp_simp"_s), u"ALTRA"_s);
}

void TestEsterni::enti()
{
    RegistroAltri prova;
    prova.db.eseguiTutti(
        u"INSERT INTO enti (cd_ente, ds_ente, ds_comune, fl_spedizione) VALUES "
        "(1, 'Procura', 'Sant''Agata', '1'), (2, 'Cassa', 'ROMA', NULL), (3, 'Camera', 'SANT''AGATA', '0');"
        "INSERT INTO etichette_prenotate (progressivo, classe, cd_matr) VALUES (1, 'E', 4), (2, 'S', 5)"_s);
    Controfigura etichette(u"frmetic");
    Pilota enti(prova.sessione, u"enti");
    enti.scrivi(u"txtFiltro0", u"  ");
    enti.scrivi(u"txtFiltro1", u"t'àg");
    enti.premi(u"cmdCerca");
    QCOMPARE(enti.testo(u"lblNumRec"), u"2 enti"_s);
    enti.seleziona(u"dbgRicerca", {1});
    enti.premi(u"ButEtic");
    QCOMPARE(etichette.ricevuto().classe, u"E"_s);
    QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().chiavi, QList{1});

    enti.scegli(u"OptEsporta", u"Esportazione Excel");
    const QString file = prova.salvaCome(u"enti.xls"_s);
    enti.premi(u"ButEticTot");
    const Foglio foglio = foglioDi(file, "Destinatari");
    QCOMPARE(foglio.colonne.size(), 17);
    QCOMPARE(foglio.righe.size(), 2);
    QCOMPARE(foglio.testo(1, 2) + foglio.testo(1, 15), u"ProcuraFax"_s);

    enti.premi(u"cmdInserisci");
    enti.scrivi(u"descrente", u"Cassa");
    enti.scrivi(u"fiscale", u"123");
    prova.dialogo.rispondi(Risposta::Si);
    enti.premi(u"cmdConferma");
    QCOMPARE(enti.fuoco(), u"fiscale"_s);
    prova.dialogo.rispondi(Risposta::No);
    enti.premi(u"cmdConferma");
    QCOMPARE(prova.testo(u"SELECT cd_ente FROM enti WHERE cd_partita_iva = '123'"_s), u"5"_s);
    QCOMPARE(enti.testo(u"fiscale"), u"123"_s); // the filter would have hidden it
    prova.db.eseguiTutti(u"INSERT INTO associati (cd_gruppo, fl_web) VALUES (1, 0), (2, 0);"
                         "INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr) VALUES (1, 'E', 5), "
                         "(1, 'S', 5), (2, 'E', 3)"_s);
    prova.dialogo.rispondi(Risposta::Si);
    enti.premi(u"cmdCancella");
    QCOMPARE(prova.testo(u"SELECT SUM(cd_ente) FROM enti"_s), u"6"_s);
    QCOMPARE(prova.testo(u"SELECT group_concat(cd_classe || cd_gruppo) FROM componenti_associati"_s), u"S1,E2"_s);
    QCOMPARE(prova.testo(u"SELECT group_concat(fl_web) FROM associati"_s), u"1,0"_s);
    QCOMPARE(prova.testo(u"SELECT COUNT(*) FROM etichette_prenotate"_s), u"2"_s);

    Pilota scelta(prova.sessione, u"enti", {.operazione = u"CS"_s});
    scelta.apriRiga(u"dbgRicerca", 1);
    QVERIFY(scelta.esito().confermato && scelta.esito().classe == u"E" && scelta.esito().cdMatr == 2);
}

PROVA(TestEsterni)
#include "test_external_persons.moc"
