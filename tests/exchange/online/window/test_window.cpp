/*
 * Drives the Sorvane synchronisation window end to end: rows are placed in a local register and a
 * simulated web archive, buttons are pressed by object name, then messages, controls and both
 * databases are checked. Answers are queued on the dialog before the press that needs them,
 * because the whole operation runs inside the press. Publishing moves flagged rows to the web,
 * while changes made there come back as entries to be handled. The last test shows that a
 * published record cannot be deleted from its own window.
 */
#include "core/notices.h"
#include "core/setting_names.h"
#include "core/unattended.h"
#include "exchange/online/window/online_service.h"
#include "registers/common/people/web_flag.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_online_service.h"
#include "support/test_register.h"
#include "ui/grid.h"

class TestFinestraSorvane : public QObject
{
    Q_OBJECT

private slots:
    void dalSalvataggioAlServer();
    void senzaNessunoAlBanco();
    void chiudereInterrompe();
    void elencoEPasswordDiUnIscritto();
    void senzaCollegamento();
    void nonSiEliminaChiEPubblicato();
};

void TestFinestraSorvane::dalSalvataggioAlServer()
{
    RegistroProva prova;
    // Checked before the web archive exists: without it the menu entry must be disabled, so this
    // line cannot move below the next one.
    QVERIFY(!SegnaleMenu::di(prova.sessione, u"Sorvane"_s).abilitata);
    const SorvaneProva web(prova.sessione, u"flgQuoteAttivaCaricamento"_s);
    FlagWeb::imposta(prova.sessione, prova.iscritto(u"ROSSI"_s, u"ADA"_s));
    // The due row records 0 as paid while the payment linked to it through 99 records 100, which
    // gives the publication of statements an anomaly to report.
    prova.db.esegui(u"INSERT INTO quote_dovute (progressivo, cd_tip_collegio, cd_matr, cd_ann_comp, quota_pagataEuro) "
                    "VALUES (99, 'C', 1, '2025', 0)"_s);
    prova.db.esegui(u"INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, link_dovuto, ip_versatoEuro) "
                    "VALUES ('C', 1, '2025', 99, 100)"_s);
    QCOMPARE(SegnaleMenu::di(prova.sessione, u"Sorvane"_s).suggerimento, u"1 anagrafiche da aggiornare sul Web"_s);

    Pilota finestra(prova.sessione, u"frmSorvane");
    QCOMPARE(finestra.finestra()->windowTitle(), u"Sincronizzazione Aggiornamenti con Sorvane (127.0.0.1)"_s);
    // Refusing first proves that the question comes before any transfer: the web table must still
    // be empty afterwards.
    prova.dialogo.rispondi(Risposta::No);
    finestra.premi(u"mnuSincronizza");
    QCOMPARE(prova.dialogo.detti(), QStringList({u"1 anagrafiche da aggiornare sul Web\r\n"_s,
                                                 u"Confermi la sincronizzazione con Sorvane?"_s}));
    QCOMPARE(web.leggi(u"SELECT Cognome FROM Anagrafica"_s), QStringList());

    // Must exist before the press, since it takes the place of the report window that opens during
    // the synchronisation.
    const Controfigura anomalie(u"frmTextBox");
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"mnuSincronizza");
    QCOMPARE(prova.dialogo.detti().last(), u"Aggiornamento completato!\r\n1 anagrafiche pubblicate\r\n"_s);
    QCOMPARE(anomalie.ricevuto().titolo, u"Pubblicazione estratti conto"_s);
    QCOMPARE(web.leggi(u"SELECT Cognome FROM Anagrafica"_s), {u"ROSSI"_s});
    QVERIFY(finestra.attivo(u"cmbStato") && finestra.attivo(u"mnuPubblicaTutti"));
    const SegnaleMenu::Stato dopo = SegnaleMenu::di(prova.sessione, u"Sorvane"_s);
    QVERIFY(dopo.abilitata && !dopo.daVedere);
}

void TestFinestraSorvane::senzaNessunoAlBanco()
{
    const QTemporaryDir cartella;
    // The register receives the log's address, so the log is declared first: locals are destroyed
    // in reverse order and it outlives the register.
    DialogoAutomatico log(cartella.filePath(u"log.txt"_s));
    RegistroProva prova(u"TESSAVORNE"_s, {}, {}, &log);
    const SorvaneProva web(prova.sessione);
    prova.impostazioni.ScriviByNome(u"AggiornamentiAutomatici"_s, u"1"_s, u"SincronizzaSorvane"_s);
    for (const QString &cognome : {u"ROSSI"_s, u"VERDI"_s})
        prova.iscritto(cognome, u"ADA"_s, {{u"fl_web"_s, true}, {u"ds_internet"_s, u"vecchia@example.org"_s}});
    // This run publishes both members. The web rows are then marked as changed, with an email
    // built from each surname, and the second run imports them as 2 variations.
    eseguiAggiornamentiAutomatici(prova.sessione, log);
    web.db->esegui(u"UPDATE Anagrafica SET flgModificato = 1, email = lower(Cognome) || '@example.org'"_s);
    eseguiAggiornamentiAutomatici(prova.sessione, log);
    QVERIFY2(log.registro().contains(u"Aggiornamento completato!\r\n2 variazioni anagrafiche importate"),
             qPrintable(log.registro()));
    // Importing leaves the member table alone: DISTINCT gives this single value only if both
    // members still have the old address.
    QCOMPARE(righeInChiaro(prova.db, u"SELECT DISTINCT ds_internet FROM ragioniere"_s), {u"vecchia@example.org"_s});

    Pilota finestra(prova.sessione, u"frmSorvane");
    QCOMPARE(finestra.testo(u"cmbStato"), u"Nuovi Aggiornamenti"_s);
    QCOMPARE(finestra.colonna(u"dbgElenco", u"Cognome"), QStringList({u"ROSSI"_s, u"VERDI"_s}));
    // Joins the text pieces of page 0 into one searchable string. Number 0 selects every member; 2
    // is VERDI, the second one inserted.
    const auto stampato = [&](const QString &stato, int cdMatr) {
        const DocumentoStampa pagine = Sorvane::stampaSchede(prova.sessione, stato, cdMatr).componi(prova.db);
        QString testo;
        for (const Segno &segno : pagine.segni(0))
            testo += segno.testo;
        return testo;
    };
    QVERIFY(stampato(u"N"_s, 0).contains(u"rossi@example.org") && stampato(u"N"_s, 0).contains(u"verdi@example.org"));
    QVERIFY(stampato(u"N"_s, 2).contains(u"verdi@example.org") && !stampato(u"N"_s, 2).contains(u"ROSSI"));
}

void TestFinestraSorvane::chiudereInterrompe()
{
    RegistroProva prova;
    const SorvaneProva web(prova.sessione);
    prova.iscritto(u"ROSSI"_s, u"ADA"_s);
    prova.iscritto(u"VERDI"_s, u"ADA"_s);
    Pilota finestra(prova.sessione, u"frmSorvane");
    bool bloccata = false;
    QTimer durante;
    // A QTimer with no interval fires on each pass of the event loop, so this runs while the
    // publication is processing events. Once cmdBreak shows that work is under way, it stops
    // itself, so the window is closed just once.
    connect(&durante, &QTimer::timeout, this, [&] {
        if (!finestra.trova(u"cmdBreak")->isVisible())
            return;
        durante.stop();
        bloccata = !finestra.attivo(u"mnuSincronizza") && !finestra.attivo(u"cmbStato");
        finestra.finestra()->close();
    });
    durante.start();
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"mnuPubblicaTutti");
    QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
    QCOMPARE(prova.dialogo.detti().last(), u"Aggiornamento interrotto!"_s);
    // Closing during the work only interrupts it, so the window must still be open.
    QVERIFY(bloccata && finestra.aperta());
    // fl_web marks what is still to be published. ROSSI went out before the stop and lost the
    // mark; VERDI keeps it for a later synchronisation.
    QCOMPARE(righeInChiaro(prova.db, u"SELECT ds_cognome FROM ragioniere WHERE fl_web"_s), {u"VERDI"_s});
}

void TestFinestraSorvane::elencoEPasswordDiUnIscritto()
{
    RegistroProva prova;
    const SorvaneProva web(prova.sessione);
    prova.iscritto(u"ROSSI"_s, u"ADA"_s);
    prova.impostazioni.imposta(Impostazioni::SorvaneSitoPubblico, u"https://albo.example.org"_s);
    // Member 2 has the only suspended entry, hence the count of 1. Member 1 has two processed
    // ones, listed as 1200 then 1: descending by number, with a thousands separator for display.
    prova.db.esegui(u"INSERT INTO SorvaneAnagrafica (IdAggiornamento, CdMatr, Stato) "
                    "VALUES (1, 1, 'E'), (2, 2, 'E'), (3, 2, 'S'), (1200, 1, 'E')"_s);
    web.db->esegui(u"INSERT INTO Anagrafica (CodCliente, CdMatr, Cognome, Nome) VALUES ('BO1', 1, 'ROSSI', 'ADA')"_s);
    web.db->esegui(u"INSERT INTO Password (IDAnagrafica, Password) VALUES (1, 'ABCD1234')"_s);
    Controfigura scelta(u"frm00", Passaggio{.cdMatr = 1});
    {
        Pilota finestra(prova.sessione, u"frmSorvane");
        QVERIFY(!finestra.visibile(u"cmdPassword") && !finestra.attivo(u"mnuLinkResetPassword"));
        QCOMPARE(finestra.testo(u"lblSospesi"), u"1 aggiornamenti sospesi ..."_s);
        finestra.scegli(u"cmbStato", u"Aggiornamenti Elaborati");
        finestra.premi(u"cmdProfessionista");
        QCOMPARE(finestra.colonna(u"dbgElenco", u"IdAggiornamento"), QStringList({u"1.200"_s, u"1"_s}));
        finestra.premi(u"mnuLinkResetPassword");
        QCOMPARE(prova.dialogo.detti(), {QGuiApplication::clipboard()->text()});
        QVERIFY(QGuiApplication::clipboard()->text().contains(u"di ROSSI ADA:\r\nhttps://albo.example.org/Sorvane/"));
    }
    // Changed between two windows: the password button is hidden in the first and usable in the
    // one opened afterwards.
    web.db->esegui(u"UPDATE OpzioneGlobale SET ValoreB = 0"_s);
    {
        Pilota finestra(prova.sessione, u"frmSorvane");
        finestra.premi(u"cmdProfessionista");
        // The comparison respects case: ABCD1234 typed in lower case is refused.
        for (const auto &[password, esito] :
             {std::pair{u"abcd1234"_s, u"La password è errata!"_s}, {u"ABCD1234"_s, u"La password è corretta"_s}}) {
            prova.dialogo.scrivi(password);
            finestra.premi(u"cmdPassword");
            QCOMPARE(prova.dialogo.detti().last(), esito);
        }
        // Coming back from the chooser without a member must clear the previous one and disable
        // the password check.
        scelta.esito = Passaggio{};
        finestra.premi(u"cmdProfessionista");
        QVERIFY(finestra.testo(u"txtProfessionista").isEmpty() && !finestra.attivo(u"cmdPassword"));
    }
    // A member is chosen again because cmdPassword is off without one, which would hide the effect
    // of level 3.
    prova.sessione.utente.livello = u"3"_s;
    scelta.esito = Passaggio{.cdMatr = 1};
    Pilota finestra(prova.sessione, u"frmSorvane");
    finestra.premi(u"cmdProfessionista");
    QVERIFY(!finestra.attivo(u"cmdPassword") && !finestra.attivo(u"mnuSincronizza")
            && finestra.attivo(u"mnuStampaSchede"));
}

void TestFinestraSorvane::senzaCollegamento()
{
    RegistroProva prova;
    const SorvaneProva web(prova.sessione, u"FlgGruppi"_s);
    prova.db.esegui(u"INSERT INTO gruppi (cd_gruppo, fl_web) VALUES (1, 1)"_s);
    // Shifting the client number makes the register unknown to the web archive. The menu entry
    // stays enabled and carries the error as its hint.
    web.db->esegui(u"UPDATE Cliente SET IDCliente = IDCliente + 10"_s);
    const QString errore = u"ID Cliente non riconosciuto nella gestione Sorvane!"_s;
    const SegnaleMenu::Stato stato = SegnaleMenu::di(prova.sessione, u"Sorvane"_s);
    QVERIFY(stato.abilitata && stato.suggerimento == errore);
    QCOMPARE(prova.dialogo.avvisi().filter(errore).size(), 1);
    Pilota finestra(prova.sessione, u"frmSorvane");
    QCOMPARE(prova.dialogo.detti(), QStringList({errore, u"Errore durante la lettura delle opzioni disponibili!"_s}));

    // The window already open must recover once the number matches again, even though it failed to
    // read its options at opening.
    web.db->esegui(u"UPDATE Cliente SET IDCliente = IDCliente - 10"_s);
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"mnuSincronizza");
    QCOMPARE(prova.dialogo.detti().last(), u"Aggiornamento completato!\r\n1 gruppi e commissioni pubblicati\r\n"_s);
}

void TestFinestraSorvane::nonSiEliminaChiEPubblicato()
{
    RegistroProva prova;
    const SorvaneProva web(prova.sessione);
    prova.db.eseguiTutti(u"INSERT INTO gruppi (cd_gruppo, ds_descrizione) VALUES (1, 'GRUPPO');"
                         "INSERT INTO associati (cd_gruppo, ds_descrizione) VALUES (1, 'STUDIO')"_s);
    // Only rows of client BO1 with the type under test may block. The ALTRO and T rows remain to
    // the end and must not prevent a deletion.
    web.db->esegui(u"INSERT INTO Soggetto (CodCliente, IdAlbo, CodTipoSoggetto) "
                   "VALUES ('BO1', 1, 'G'), ('BO1', 1, 'S'), ('ALTRO', 1, 'G'), ('BO1', 1, 'T')"_s);
    for (const auto &[nome, tipo, tabella] :
         {std::tuple{u"frmGrup"_s, u"G"_s, u"gruppi"_s}, {u"frmAssociati"_s, u"S"_s, u"associati"_s}}) {
        Pilota finestra(prova.sessione, nome);
        if (tipo == u"G") // the window of the practices shows the current row by itself
            finestra.apriRiga(finestra.finestra()->findChild<Griglia *>()->objectName(), 0);
        finestra.premi(u"ButCancella");
        QVERIFY(prova.dialogo.detti().last().endsWith(u"Procedere prima con la data di cancellazione."));
        web.db->esegui(u"DELETE FROM Soggetto WHERE CodCliente = 'BO1' AND CodTipoSoggetto = ?"_s, tipo);
        prova.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"ButCancella");
        QVERIFY(!prova.db.esiste(u"SELECT 1 FROM "_s + tabella));
    }
}

PROVA(TestFinestraSorvane)
#include "test_window.moc"
