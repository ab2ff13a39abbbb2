/*
 * Drives the training and qualification forms as a user would and checks the messages, the grids
 * and the stored rows. Each test builds a register with one member, opens forms on it through
 * Pilota, and queues answers or handlers before the press that needs them. The credit tests also
 * fill a second database, found through the FpcDB setting and tied to members by codice fiscale.
 * Reading the messages also uses them up, so each check sees what was said since the one before.
 */
#include "core/setting_names.h"
#include "platform/values/files.h"
#include "qualifications_fixture.h"
#include "registers/qualifications/training/training.h"
#include "sample/training.h"

class TestCorsi : public QObject
{
    Q_OBJECT

private slots:
    void ilDatoDichiaratoSegueIlSuoCodice();
    void gliAttestati();
    void iCreditiVengonoDalleRighe();
    void anchePerGliArchitetti();
    void senzaArchivioDellaFormazione();
};

void TestCorsi::ilDatoDichiaratoSegueIlSuoCodice()
{
    RegistroQualifiche prova(u"TESSAVORNE"_s);
    prova.db.esegui(u"INSERT INTO dati_professionali VALUES ('Stime')"_s);
    Pilota dati(prova.sessione, u"frmDatiProf", prova.lui());
    // The second round repeats the first and must be refused as a duplicate. The refused entry
    // stays open, hence the cmdAnnulla that follows.
    for (int volta = 0; volta < 2; ++volta) {
        dati.premi(u"cmdInserisce");
        dati.scegli(u"f_cmbDatiProf", u"Stime");
        dati.premi(u"cmdConferma");
    }
    QCOMPARE(prova.dialogo.detti(), {u"Il dato è già presente in archivio !"_s});
    dati.premi(u"cmdAnnulla");
    prova.dialogo.rispondi(Risposta::Si);
    // Must be registered before mnuGestDatiProf is pressed, since the code form is worked while
    // that press is under way.
    dati.quandoSiApre(u"frmGestDatiProf", [](Pilota &codici) {
        codici.premi(u"cmdModifica");
        codici.scrivi(u"s_mskDatiProf", u"Stime d'arte");
        codici.premi(u"cmdConferma");
        codici.premi(u"cmdCancella");
    });
    dati.premi(u"mnuGestDatiProf");
    QCOMPARE(prova.dialogo.detti().last(), u"Non è possibile cancellare il dato!\nDati in uso.");
    // Renaming the code also renames what the member had declared, apostrophe included, and that
    // declaration is what blocks the deletion.
    QCOMPARE(dati.colonna(u"grdDatiProfDich", u"DatiProf"), {u"Stime d'arte"_s});
    QCOMPARE(prova.righe(u"SELECT fl_web FROM ragioniere"_s), u"1");
}

void TestCorsi::gliAttestati()
{
    RegistroQualifiche prova(u"TESSAVORNE"_s);
    prova.db.esegui(u"INSERT INTO attestati_frequenza VALUES ('Cantieri', 2, 0), ('Etica', 0, 0), ('Web', 0, 44)"_s);
    // Etica is declared through the simpler form, so that the last case below meets a duplicate
    // made elsewhere.
    Pilota semplici(prova.sessione, u"frmAttFreqDich", prova.lui());
    semplici.premi(u"cmdInserisce");
    semplici.scegli(u"f_cmbAttFreq", u"Etica");
    semplici.premi(u"cmdConferma");

    Pilota corsi(prova.sessione, u"frmAttFreqArch", prova.lui());
    // Certificate, date, hours and expected refusal, empty when the entry is accepted. The limits
    // are tried on both sides: 1000 hours pass and 1001 do not; 01/01/1900 passes and 31/12/1899
    // does not. Hours may be left out, the date may not.
    const std::array<QStringView, 4> casi[]{
        {u"Cantieri", u"01/01/1900", u"1000", u""},
        {u"Cantieri", u"05/05/2025", u"", u""},
        {u"Cantieri", u"05/05/2025", u"1001", u"Le Ore corso eccedono la dimensione massima del campo!"},
        {u"Cantieri", u"31/12/1899", u"8", u"Inserire una data corso corretta!"},
        {u"Cantieri", u"", u"8", u"Inserire una data corso corretta!"},
        {u"Etica", u"05/05/2025", u"8", u"L'attestato di frequenza è già presente in archivio !"}};
    for (const auto &[attestato, data, ore, rifiuto] : casi) {
        corsi.premi(u"cmdInserisce");
        corsi.scegli(u"f_cmbAttFreq", attestato);
        corsi.scrivi(u"s_txtDataCorso", data);
        corsi.scrivi(u"s_txtOreCorso", ore);
        corsi.premi(u"cmdConferma");
        QCOMPARE(prova.dialogo.detti().join(u'\n'), rifiuto);
        // A refused entry leaves the form in editing; without this the next cmdInserisce would not
        // start from a clean form.
        if (!rifiuto.isEmpty())
            corsi.premi(u"cmdAnnulla");
    }
    // Progressivo counts from 0 within each certificate, so the two Cantieri rows get 0 and 1.
    // Hours left empty are stored empty, not as 0.
    QCOMPARE(prova.righe(u"SELECT attfreq, Progressivo, ore_corso FROM attestati_frequenza_dich ORDER BY 1, 2"_s),
             u"Cantieri|0|1000 Cantieri|1| Etica|0|");
    // Operation 2 narrows the choice to Cantieri, the one code inserted with 2 in its second
    // column; the grid shows both of its declarations.
    Pilota sicurezza(prova.sessione, u"frmAttFreqArch", {.operazione = u"2"_s, .cdMatr = prova.membro});
    QCOMPARE(sicurezza.voci(u"f_cmbAttFreq"), {u"Cantieri"_s});
    QCOMPARE(sicurezza.colonna(u"grdAttFreqArch", u"tip_attfreq"), QStringList(2, u"DL 81/08"_s));

    Pilota codici(prova.sessione, u"frmGestAttFreq");
    codici.premi(u"cmdModifica");
    codici.scegli(u"cmbTipAttFreq", u"DL 818/84");
    // Answering No must undo the new type, so the combo goes back to the old one.
    prova.dialogo.rispondi(Risposta::No);
    codici.premi(u"cmdConferma");
    QVERIFY(prova.dialogo.detti().value(0).startsWith(u"Ci sono 2 professionisti"));
    QCOMPARE(codici.testo(u"cmbTipAttFreq"), u"DL 81/08");
    // The answers cover both presses of cmdCancella. The first removes the declarations and leaves
    // the three codes; the second removes the code itself.
    for (int domande = 0; domande < 4; ++domande)
        prova.dialogo.rispondi(Risposta::Si);
    codici.premi(u"cmdCancella");
    QCOMPARE(prova.righe(u"SELECT attfreq FROM attestati_frequenza_dich"_s), u"Etica");
    QCOMPARE(codici.righe(u"grdAttFreq"), 3);
    codici.premi(u"cmdCancella");
    QCOMPARE(codici.righe(u"grdAttFreq"), 2);
    codici.vaiA(u"grdAttFreq", 1);
    QVERIFY(codici.visibile(u"lblFPC") && !codici.attivo(u"cmdModifica") && !codici.attivo(u"cmdCancella"));
}

void TestCorsi::iCreditiVengonoDalleRighe()
{
    const QDate iscrizione(2016, 4, 1);
    RegistroQualifiche prova(u"DORVALIS"_s, {{u"dt_iscrizione"_s, iscrizione}, {u"cd_fiscale"_s, u"UNO"_s}});
    // A second member, with the codice DUE, gives the filter further down somebody to leave out.
    prova.iscritto(u"NERI"_s, u"EVA"_s, {{u"dt_iscrizione"_s, iscrizione}, {u"cd_fiscale"_s, u"DUE"_s}});
    aggiungiFormazione(prova.db, prova.sessione.cartelle.dati, prova.sessione.edizione, prova.dialogo.oggi());
    // Replaces the sample credits of UNO, so the figures below depend on these rows; DUE keeps the
    // sample ones. Constraint 4 is what puts the Biennio 2023-2024 in the list of periods.
    Database(prova.sessione.cartelle.database + prova.impostazioni(Impostazioni::FpcDB))
        .eseguiTutti(u"DELETE FROM fpc_accreditamenti WHERE codice_fiscale = 'UNO';"
                     "INSERT INTO fpc_accreditamenti VALUES ('UNO', 2019, '', 50, 0, 0, 1, 0, 0, NULL), "
                     "('UNO', 2020, '', 20.5, 0, 0, 1, 0, 1, 'REL'), ('UNO', 2022, '', 4, 1, 0, 1, 1, 0, NULL), "
                     "('UNO', 2022, '', 7, 0, 1, 1, 1, 0, 'SAF'), ('UNO', 2021, '', 10, 0, 0, 0, 0, 0, NULL);"
                     "INSERT INTO fpc_esenzioni VALUES ('UNO', 2021, 27, 3); DELETE FROM fpc_vincoli WHERE id > 3;"
                     "INSERT INTO fpc_vincoli VALUES (4, 'KZC', 2, 'Obbligo del biennio 2023-2024', 30, 3)"_s);

    Pilota formazione(prova.sessione, u"frmFPC", prova.lui());
    QCOMPARE(formazione.voci(u"cmbPeriodo").mid(0, 5).join(u','),
             u"Triennio 2017-2019,Triennio 2020-2022,Biennio 2023-2024,Triennio 2025-2027,Anno 2016");
    // The form opens on the period that contains today.
    QCOMPARE(formazione.testo(u"cmbPeriodo"), u"Triennio 2025-2027");
    formazione.scegli(u"cmbPeriodo", u"Triennio 2020-2022");
    // Amounts are shown with a decimal comma though they were inserted with a point.
    QCOMPARE(formazione.colonna(u"lstCFP", u"valore").join(u' '), u"30,5 4 7 24,5 4 3 30 20,5 4 20,5 0 0 3");
    QCOMPARE(formazione.colonna(u"lstVerifica", u"valore").join(u' '), u"Falso 35,5 2");
    QVERIFY(!formazione.attivo(u"cmbVincolo"));
    formazione.scegli(u"cmbPeriodo", u"Anno 2019");
    // A single year is not checked until a constraint is chosen; for the three-year period the
    // check ran by itself, with cmbVincolo disabled.
    QCOMPARE(formazione.righe(u"lstVerifica"), 0);
    formazione.scegli(u"cmbVincolo", u"Minimo annuale");
    QCOMPARE(formazione.colonna(u"lstVerifica", u"valore").join(u' '), u"Vero 0 0");

    Pilota ricerca(prova.sessione, u"frmRicAlbo", {.operazione = u"I"_s});
    ricerca.premi(u"cmdRicerca");
    QCOMPARE(ricerca.righe(u"dbgElenco"), 2);
    ricerca.quandoSiApre(u"frmFiltroFPC", [](Pilota &filtro) {
        filtro.scegli(u"cmbPeriodo", u"Triennio 2020-2022");
        filtro.premi(u"cmdConferma");
    });
    ricerca.premi(u"mnuFiltroFPC");
    // The one who remains is the member whose check for 2020-2022 gave Falso above.
    QCOMPARE(ricerca.colonna(u"dbgElenco", u"cognome_nome").join(u','), u"D'AMICO  UGO");

    const clsFPC fpc(prova.sessione);
    // No member has the codice TRE: an unknown person is refused, not reported with zero credits.
    QVERIFY_THROWS_EXCEPTION(Rifiuto, fpc.GetCreditiIscritto(u"TRE"_s, {{}, 2020, 2022}));
    QVERIFY_THROWS_EXCEPTION(Rifiuto, fpc.ElencoProfessionistiNonInRegola({{}, 2020, 2022}, 99));
}

void TestCorsi::anchePerGliArchitetti()
{
    RegistroQualifiche prova(u"SOLVARIS"_s, {{u"dt_iscrizione"_s, QDate(2016, 4, 1)}, {u"cd_fiscale"_s, u"UNO"_s}});
    aggiungiFormazione(prova.db, prova.sessione.cartelle.dati, prova.sessione.edizione, prova.dialogo.oggi());
    // With credits and exemptions emptied and a single constraint left, the shortfall is the whole
    // requirement. It matches the constraint's 20 and 4 over three years: 20 x 3 = 60 and 4 x 3 =
    // 12.
    Database(prova.sessione.cartelle.database + prova.impostazioni(Impostazioni::FpcDB))
        .eseguiTutti(u"DELETE FROM fpc_accreditamenti; DELETE FROM fpc_esenzioni; DELETE FROM fpc_vincoli;"
                     "INSERT INTO fpc_vincoli VALUES (4, 'KZB', 1, 'Triennio 2020-2022', 20, 4)"_s);
    Pilota formazione(prova.sessione, u"frmFPC", prova.lui());
    formazione.scegli(u"cmbPeriodo", u"Triennio 2020-2022");
    QCOMPARE(formazione.colonna(u"lstVerifica", u"valore").join(u' '), u"Falso 60 12");
}

void TestCorsi::senzaArchivioDellaFormazione()
{
    RegistroQualifiche prova(u"SOLVARIS"_s);
    // No such file exists yet, so the first attempt must fail on the configuration. The file is
    // written only afterwards, to reach the second message.
    prova.impostazioni.imposta(Impostazioni::FpcDB, u"FPC.mdb"_s);
    QVERIFY(!Pilota(prova.sessione, u"frmFPC", prova.lui()).aperta());
    QVERIFY(prova.dialogo.detti().value(0).contains(u"non è configurato correttamente"));
    // The file now exists but its 4096 bytes are not a database, so the form must report it as
    // unreadable and stay closed.
    scriviFile(prova.sessione.cartelle.database + u"FPC.mdb"_s, QByteArray(4096, 'x'));
    QVERIFY(!Pilota(prova.sessione, u"frmFPC", prova.lui()).aperta());
    QVERIFY(prova.dialogo.detti().value(0).contains(u"non è leggibile"));
}

PROVA(TestCorsi)
#include "test_courses.moc"
