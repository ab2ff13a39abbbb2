#include "other_fixture.h"
#include "platform/documents/word_document.h"
#include "platform/values/files.h"
#include "registers/lists/requests.h"
#include "registers/other/groups/groups.h"
#include "registers/other/groups/heads.h"
#include "registers/other/groups/members.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/stand_in.h"
#include "support/test_main.h"

class TestGruppi : public QObject
{
    Q_OBJECT

private slots:
    void unaCommissione();
    void rifiutiEPadre();
    void eliminaTuttoONiente();
    void ricerca();
    void treResponsabili();
    void componenti();
    void elencoDiUnoStudio();
    void calendario();
    void stampa();
};

void TestGruppi::unaCommissione()
{
    RegistroAltri prova;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.db.esegui(u"UPDATE collegio_provinciale SET ds_ind = 'VIA DELL''ORDINE 1'"_s);
    Pilota esterni(prova.sessione, u"frmSimp");
    esterni.premi(u"cmdNuovo");
    esterni.scrivi(u"FldDs_cognome", u"bianchi");
    esterni.scrivi(u"FldDs_nome", u"luca");
    esterni.scegli(u"CmbTitolo", u"Ing.");
    esterni.scegli(u"Spedizione", u"Posta");
    esterni.premi(u"cmdConferma");
    QCOMPARE(esterni.testo(u"FldCd_matr"), u"1"_s);

    Pilota gruppi(prova.sessione, u"frmGrup");
    gruppi.premi(u"ButNuovo");
    gruppi.scegli(u"CmbCategoria", u"Commissione");
    gruppi.scrivi(u"FldDs_descrizione", u"commissione parcelle");
    gruppi.scrivi(u"FldDs_indirizzo", u"via del gruppo 2");
    gruppi.scegli(u"Spedizione", u"Posta");
    gruppi.premi(u"ButConferma");
    QCOMPARE(prova.testo(u"SELECT cd_gruppo || ds_descrizione || fl_web || cd_gruppo_padre FROM gruppi"_s),
             u"1COMMISSIONE PARCELLE10"_s);

    Controfigura iscritti(u"frm00", Passaggio{.classe = u"C"_s, .cdMatr = membro, .numero = 77, .confermato = true});
    gruppi.quandoSiApre(u"frmComp", [](Pilota &componente) {
        componente.quandoSiApre(u"frmclasse", [](Pilota &classe) { classe.premi(u"butTipoAnagr3"); });
        componente.quandoSiApre(u"frmSimp", [](Pilota &scelta) { scelta.apriRiga(u"dbgRicerca", 0); });
        componente.premi(u"ButNuovo");
        componente.scrivi(u"Carica", u"Esperto");
        componente.premi(u"ButConferma");
        componente.quandoSiApre(u"frmclasse", [](Pilota &classe) { classe.premi(u"butTipoAnagr0"); });
        componente.premi(u"ButNuovo");
        componente.premi(u"ButConferma");
    });
    gruppi.premi(u"ButComponenti");
    gruppi.quandoSiApre(u"frmSelRespGrup", [](Pilota &scelta) {
        scelta.premi(u"cmdOK");
        scelta.scrivi(u"mskDataNomina", u"10/01/2026");
        scelta.premi(u"cmdOK");
    });
    gruppi.premi(u"cmdCambia");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Inserire la data di nomina."_s});
    QCOMPARE(gruppi.testo(u"lblResponsabile"), u"BIANCHI LUCA dal 10/01/2026"_s);

    gruppi.quandoSiApre(u"frmRelazGrup", [](Pilota &calendario) {
        calendario.premi(u"cmdGestione0");
        calendario.scrivi(u"mskData", u"20/03/2026");
        calendario.scrivi(u"mskOra", u"15.30");
        calendario.scrivi(u"txtNote", u"Tariffe & pareri");
        calendario.premi(u"cmdConferma1");
        calendario.premi(u"cmdGestione3");
    });
    gruppi.premi(u"ButRelazioni");
    const QString lettera = prova.dialogo.documenti().value(0);
    const QString testo = DocumentoWord(lettera).testo();
    for (const QString &atteso : {u"20/03/2026"_s, u"ore 15.30"_s})
        QVERIFY2(testo.contains(atteso), qPrintable(testo));
    QVERIFY(testo.contains(u"\t(LUCA BIANCHI)") && testo.contains(u"Tariffe & pareri"));
    const QString xml = QString::fromUtf8(Pacchetto(lettera).leggi(u"word/document.xml"_s));
    QVERIFY(xml.contains(
        QRegularExpression(u"listEntry w:val=\"VIA DELL.+ORDINE 1\" ?/><w:listEntry w:val=\"VIA DEL GRUPPO 2"_s)));

    const QString file = prova.salvaCome(u"componenti.xls"_s);
    gruppi.quandoSiApre(u"componenti", [](Pilota &lista) { lista.premi(u"mnuEsportaExcel"); });
    gruppi.premi(u"cmdLista");
    const Foglio foglio = foglioDi(file, "Componenti");
    QCOMPARE(foglio.righe.size(), 2);
    QCOMPARE(foglio.testo(0, 1) + foglio.testo(1, 1) + foglio.testo(1, 5), u"ROSSIBIANCHIEsperto"_s);

    esterni.premi(u"cmdElimina");
    QCOMPARE(prova.dialogo.detti().last(), u"Attenzione, l'Esterno appartiene ad un gruppo di lavoro o commissione!"_s);
}

void TestGruppi::rifiutiEPadre()
{
    RegistroAltri prova;
    prova.gruppo(1, u"Società"_s, {{u"dt_cessazione"_s, QDate(2027, 1, 1)}});
    prova.gruppo(2, u"VECCHIA"_s, {{u"dt_cessazione"_s, QDate(2020, 1, 1)}, {u"cd_tipo"_s, 77}});
    Pilota gruppi(prova.sessione, u"frmGrup");
    const auto rifiuta = [&] {
        gruppi.premi(u"ButConferma");
        return prova.dialogo.detti().join(u'|');
    };
    gruppi.apriRiga(u"dbgRicerca", 1);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Attenzione, categoria inesistente!"_s});
    gruppi.premi(u"ButNuovo");
    QCOMPARE(rifiuta(), u"La Categoria è obbligatoria !"_s);
    QVERIFY(!gruppi.attivo(u"cmbGruppoPadre"));
    gruppi.scegli(u"CmbCategoria", u"Sottocommissione");
    QCOMPARE(gruppi.voci(u"cmbGruppoPadre"), QStringList({u" "_s, u"Società"_s}));
    gruppi.scegli(u"cmbGruppoPadre", u"Società");
    QCOMPARE(rifiuta(), u" La denominazione del gruppo e' obbligatoria"_s);
    gruppi.scrivi(u"FldDs_descrizione", u"SOCIETÀ");
    QCOMPARE(rifiuta(), u"Il tipo di spedizione e' obbligatorio!"_s);
    gruppi.scegli(u"Spedizione", u"Fax");
    QCOMPARE(rifiuta(), u"Esiste già un gruppo con questa denominazione !"_s);
    gruppi.scrivi(u"FldDs_descrizione", u"PARERI");
    QCOMPARE(rifiuta(), QString());
    const QString padre = u"SELECT cd_gruppo_padre FROM gruppi WHERE cd_gruppo = 3"_s;
    QCOMPARE(prova.testo(padre), u"1"_s);

    gruppi.premi(u"ButModifica");
    gruppi.scegli(u"CmbCategoria", u"Commissione");
    QCOMPARE(rifiuta(), QString());
    QCOMPARE(prova.testo(padre), u"0"_s);
    gruppi.premi(u"ButModifica");
    gruppi.scegli(u"CmbCategoria", u"Sottocommissione");
    gruppi.scegli(u"cmbGruppoPadre", u"PARERI");
    QCOMPARE(rifiuta(), u"Un gruppo non può essere la propria commissione padre!"_s);
}

void TestGruppi::eliminaTuttoONiente()
{
    RegistroAltri prova;
    prova.gruppo(1, u"FIGLIA"_s, {{u"cd_gruppo_padre"_s, 2}});
    prova.gruppo(2, u"MADRE"_s);
    prova.componente(2, u"S"_s, 1);
    prova.db.esegui(u"CREATE TEMP TRIGGER guasto BEFORE DELETE ON gruppi BEGIN SELECT RAISE(ABORT, 'no'); END"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, Gruppi::elimina(prova.db, 2));
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM componenti"_s));
    prova.db.esegui(u"DROP TRIGGER guasto"_s);
    Gruppi::elimina(prova.db, 2);
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM componenti"_s));
    std::optional<Record> nessuno;
    QCOMPARE(Gruppi::salva(prova.sessione, nessuno, {{u"cd_tipo"_s, 1}, {u"ds_descrizione"_s, u"NUOVO"_s}}), 3);
}

void TestGruppi::ricerca()
{
    RegistroAltri prova;
    prova.gruppo(1, u"DELL'ACQUA"_s, {{u"dt_istituzione"_s, QDate(2020, 2, 3)}});
    prova.gruppo(2, u"DELL'ARIA"_s, {{u"dt_cessazione"_s, QDate(2030, 1, 1)}});
    prova.gruppo(40000, u"FUOCO"_s, {{u"ds_internet"_s, u"a@b.it"_s}});
    const std::pair<QVariantMap, int> casi[]{
        {{{u"cd_gruppo"_s, u"40000"_s}}, 1},      {{{u"cd_gruppo"_s, u"1 OR 1"_s}}, 0},
        {{{u"ds_descrizione"_s, u"àcqua"_s}}, 1}, {{{u"ds_internet"_s, u"A@B.IT"_s}}, 1},
        {{{u"ds_internet"_s, u"a@b"_s}}, 0},      {{{u"dt_istituzione"_s, u"2020-02-03"_s}}, 1}};
    for (const auto &[esempio, trovati] : casi) {
        const Condizione sql = Gruppi::Ricerca{esempio}.istruzione(true);
        QCOMPARE(prova.db.tutte(sql.testo, sql.valori).size(), trovati);
    }

    Controfigura etichette(u"frmetic");
    Pilota gruppi(prova.sessione, u"frmGrup");
    gruppi.premi(u"ButRicerca");
    gruppi.scrivi(u"FldCd_gruppo", u"abc");
    gruppi.premi(u"ButConferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Nessun gruppo/commissione trovati"_s});
    gruppi.premi(u"ButRicerca");
    gruppi.scrivi(u"FldDs_descrizione", u"l'a");
    gruppi.quandoSiApre(u"frmLGrup", [](Pilota &lista) {
        QCOMPARE(lista.righe(u"dbgGruppi"), 1);
        lista.spunta(u"chkCessati");
        lista.premi(u"ButEticTot");
        lista.apriRiga(u"dbgGruppi", 1);
    });
    gruppi.premi(u"ButConferma");
    QCOMPARE(etichette.ricevuto().classe, u"G"_s);
    QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().chiavi, QList({1, 2}));
    QCOMPARE(gruppi.testo(u"FldCd_gruppo"), u"2"_s);
}

void TestGruppi::treResponsabili()
{
    RegistroAltri prova;
    const int chiave = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_titolo"_s, 2}});
    prova.esterno(chiave, u"BRUNI"_s);
    prova.gruppo(1, u"PARCELLE"_s);
    prova.componente(1, u"C"_s, chiave);
    prova.componente(1, u"S"_s, chiave);
    Responsabili::nomina(prova.db, 1, u"S"_s, chiave, QDate(2025, 1, 1));
    Responsabili::nomina(prova.db, 1, u"C"_s, chiave, QDate(2026, 1, 1));
    const Passaggio gruppo{.classe = u"G"_s, .cdMatr = 1};
    QCOMPARE(Pilota(prova.sessione, u"frmSelRespGrup", gruppo).colonna(u"grdSelResp", u"ds_cognome"),
             QStringList{u"BRUNI"_s});
    for (const auto &[classe, capo] : {std::pair(u"C"_s, u"Sì"_s), std::pair(u"S"_s, u"No"_s)}) {
        Pilota suoi(prova.sessione, u"frmLGrup", {.classe = classe, .cdMatr = chiave});
        QCOMPARE(suoi.colonna(u"dbgGruppi", u"Responsabile"), QStringList{capo});
        suoi.apriRiga(u"dbgGruppi", 0);
        QVERIFY(suoi.aperta() && !suoi.visibile(u"ButEticTot"));
    }
    prova.gruppo(2, u"CESSATA"_s, {{u"dt_cessazione"_s, QDate(2020, 1, 1)}});
    prova.componente(2, u"S"_s, chiave + 1); // who is in no other one is shown it
    Pilota soloCessati(prova.sessione, u"frmLGrup", {.classe = u"S"_s, .cdMatr = chiave + 1});
    QVERIFY(soloCessati.spuntato(u"chkCessati") && soloCessati.righe(u"dbgGruppi") == 1);
    QVERIFY(!Pilota(prova.sessione, u"frmLGrup", {.classe = u"P"_s, .cdMatr = chiave}).aperta());
    QCOMPARE(prova.dialogo.detti(), QStringList{u"La persona non fa parte di alcun gruppo/commissione"_s});

    Componenti::togli(prova.sessione, {1, u"C"_s, chiave});
    QVERIFY(Responsabili::firmatario(prova.db, 1).endsWith(u" ANNA ROSSI")); // until another is appointed
    QCOMPARE(Responsabili::ultimoTraIComponenti(prova.db, 1), u"BRUNI EVA dal 01/01/2025"_s);
    QCOMPARE(Pilota(prova.sessione, u"frmStoricoRespGrup", gruppo).colonna(u"grdStoricoResp", u"descr"),
             QStringList({u"Professionista"_s, prova.sessione.edizione.professione}));
    QVERIFY_THROWS_EXCEPTION(Rifiuto, Responsabili::nomina(prova.db, 1, u"C"_s, chiave, QDate(2026, 2, 1)));
}

void TestGruppi::componenti()
{
    RegistroAltri prova;
    prova.gruppo(1, u"PARCELLE"_s);
    prova.esterno(1, u"BRUNI"_s,
                  {{u"fl_recapito_pr"_s, u"1"_s}, {u"ds_indirizzo_Ab"_s, u"CASA"_s}, {u"cd_provincia_ab"_s, u"BO"_s}});
    prova.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, fl_recapito_pr, ds_ind_studio_prof) "
                    "VALUES (1, 'NERI', 'UGO', '1', 'UFFICIO')"_s);
    prova.componente(1, u"P"_s, 1);
    prova.componente(1, u"S"_s, 1);
    Controfigura classe(u"frmclasse", Passaggio{.classe = u"S"_s, .confermato = true});
    Controfigura esterni(u"frmSimp");
    Pilota lista(prova.sessione, u"componenti", {.classe = u"G"_s, .cdMatr = 1});
    QCOMPARE(lista.colonna(u"dbgComponenti", u"CodTipoIndirizzo"), QStringList({u"Studio"_s, u"Residenza"_s}));
    QCOMPARE(lista.colonna(u"dbgComponenti", u"Indirizzo"), QStringList({u"UFFICIO"_s, u"CASA"_s}));
    QCOMPARE(lista.colonna(u"dbgComponenti", u"Provincia"), QStringList({u""_s, u"BO"_s}));
    QVERIFY(lista.cella(u"dbgComponenti", 0, u"Iscrizione").startsWith(u"Prat."));

    lista.quandoSiApre(u"frmComp", [&](Pilota &componente) {
        QCOMPARE(componente.testo(u"indirizzo0"), u"UFFICIO"_s);
        QVERIFY(componente.spuntato(u"Option3D20") && !componente.spuntato(u"Option3D21"));
        componente.premi(u"ButModifica");
        componente.scrivi(u"Carica", u"Uditore");
        componente.premi(u"ButConferma");
        componente.premi(u"ButNuovo"); // the picker is closed without a choice
        QVERIFY(componente.testo(u"fld_ds_nome").isEmpty() && !componente.attivo(u"ButCancella"));
        esterni.esito = Passaggio{.classe = u"S"_s, .cdMatr = 1, .confermato = true};
        componente.premi(u"ButNuovo");
        componente.premi(u"ButConferma");
        QCOMPARE(prova.dialogo.detti(), QStringList{u"Questo componente esiste già in questo gruppo!"_s});
        componente.premi(u"ButAnnulla");
        prova.db.esegui(u"UPDATE gruppi SET fl_web = 0"_s);
        componente.premi(u"ButCancella");
    });
    lista.apriRiga(u"dbgComponenti", 0);
    QCOMPARE(lista.colonna(u"dbgComponenti", u"Carica"), QStringList{u"Uditore"_s});
    QCOMPARE(prova.testo(u"SELECT fl_web FROM gruppi"_s), u"1"_s);
}

void TestGruppi::elencoDiUnoStudio()
{
    RegistroAltri prova(u"DORVALIS"_s, u"QZA-01"_s);
    const int chiave = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_stato_attuale"_s, u"CA"_s}});
    prova.db.esegui(u"INSERT INTO associati (cd_gruppo) VALUES (1)"_s);
    prova.db.esegui(u"INSERT INTO enti (cd_ente, ds_ente) VALUES (?, 'CASSA')"_s, chiave);
    prova.db.esegui(u"INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr, Fl_socio_invest) "
                    "VALUES (1, 'E', ?1, 1), (1, 'C', ?1, 0)"_s,
                    chiave);
    Controfigura socio(u"frmAssociato");
    Pilota lista(prova.sessione, u"componenti", {.classe = u"A"_s, .cdMatr = 1, .numero = 9});
    QCOMPARE(lista.colonna(u"dbgComponenti", u"Socio_Investitore"), QStringList({u"No"_s, u"Sì"_s}));
    QVERIFY(lista.cella(u"dbgComponenti", 0, u"Iscrizione").startsWith(u"* Ravi"));
    lista.apriRiga(u"dbgComponenti", 1);
    QCOMPARE(socio.ricevuto().classe, u"E"_s);
    QVERIFY(socio.ricevuto().dati.come<Componenti::Appartenenza>().stp);

    const QString file = prova.sessione.cartelle.stampe() + u"componenti.xlsx"_s;
    Componenti::esporta(prova.sessione, u"A", 1, file);
    QCOMPARE(Foglio::leggi(file).colonne.last(2), QStringList({u"TitoloProfessionale"_s, u"Cellulare"_s}));
    Componenti::esporta(prova.sessione, u"G", 1, file);
    QCOMPARE(Foglio::leggi(file).colonne.size(), 10);
}

void TestGruppi::calendario()
{
    RegistroAltri prova;
    prova.gruppo(40000, u"PARCELLE"_s);
    Pilota calendario(prova.sessione, u"frmRelazGrup", {.classe = u"G"_s, .cdMatr = 40000});
    QVERIFY(!calendario.attivo(u"cmdGestione2") && !calendario.attivo(u"cmdGestione3"));
    calendario.premi(u"cmdGestione0");
    calendario.premi(u"cmdConferma1");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Controllare la data"_s});
    calendario.scrivi(u"mskData", u"20/03/2026");
    calendario.scrivi(u"mskOra", u"25.61");
    calendario.premi(u"cmdConferma1");
    QCOMPARE(prova.testo(u"SELECT cd_data || fl_web FROM gruppi_calendario JOIN gruppi USING (cd_gruppo)"_s),
             u"2026-03-20 00:00:001"_s);
    calendario.premi(u"cmdGestione1");
    calendario.scrivi(u"mskOra", u"9:05");
    calendario.premi(u"cmdConferma1");
    QCOMPARE(calendario.cella(u"dbgCalendario", 0, u"cd_data"), u"20/03/2026 09.05"_s);
    calendario.premi(u"cmdGestione0");
    calendario.premi(u"cmdConferma0");
    QCOMPARE(calendario.testo(u"mskOra"), u"09.05"_s);
    calendario.premi(u"cmdGestione2");
    QCOMPARE(calendario.righe(u"dbgCalendario"), 0);
}

void TestGruppi::stampa()
{
    RegistroAltri prova;
    const int chiave = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.esterno(chiave, u"BRUNI"_s);
    prova.gruppo(1, u"PARCELLE"_s);
    prova.gruppo(2, u"DESERTA"_s);
    prova.componente(1, u"S"_s, chiave);
    const auto pagine = [&](int gruppo) {
        Report report(prova.sessione.cartelle.trovaFileStampa(u"stmgrp.rpt"_s));
        Gruppi::preparaStampa(prova.sessione, report, gruppo);
        const QString pdf = prova.sessione.cartelle.stampe() + u"gruppi.pdf"_s;
        report.componi(prova.db).salvaPdf(pdf);
        return testoDelPdf(leggiFile(pdf)).simplified();
    };
    QVERIFY2(pagine(0).contains(u"DESERTA Commissione PARCELLE Commissione BRUNI EVA Esterno Stampato"),
             qPrintable(pagine(0)));
    QVERIFY(!pagine(2).contains(u"PARCELLE"));
}

PROVA(TestGruppi)
#include "test_groups.moc"
