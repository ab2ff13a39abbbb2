/*
 * Drives the menu, workflow and unit windows of the protocol through Pilota, which presses, writes
 * and reads by control name. Each slot builds its own RegistroProva, puts settings and rows in
 * place, opens a window and then checks its texts, the database or the messages that prova.dialogo
 * has collected. Answers to a question have to be queued before the press that raises it.
 */
#include "core/setting_names.h"
#include "core/users.h"
#include "platform/values/files.h"
#include "protocol/service/requests.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_entries.h"
#include "support/test_main.h"

class TestMenu : public QObject
{
    Q_OBJECT

private slots:
    void whatWaitsIsShown()
    {
        RegistroProva prova;
        const QTemporaryDir arrivi;
        // The label counts 2 of these 3 files: a.MSG counts in spite of its capitals, c.txt does
        // not.
        for (const QString &nome : {u"a.MSG"_s, u"b.eml"_s, u"c.txt"_s})
            scriviFile(arrivi.filePath(nome), QByteArray("x"));
        prova.impostazioni.imposta(Impostazioni::ProtocolloPercorsoI, arrivi.path());
        prova.impostazioni.imposta(Impostazioni::ProtocolloWorkflow, 1);
        for (const QString &tipo : {u"IN"_s, u"OUT"_s})
            registra(prova, {2026, 0, 1, tipo});
        // Just the first row may be counted. The second is the user's own but has 'L' for
        // cd_notifica, the third has 'S' but belongs to ALTRO; if either slipped through, the
        // exact comparison of the label would fail.
        prova.db.esegui(
            u"INSERT INTO prot_reg_att (anno, mese, id_prot, tipo, cd_utente, cd_notifica) VALUES "
            "(2026, 0, 1, 'IN', ?1, 'S'), (2026, 0, 1, 'OUT', ?1, 'L'), (2026, 0, 1, 'OUT', 'ALTRO', 'S')"_s,
            prova.sessione.utente.codice);
        Controfigura registro(u"frmProtRegistrazione");
        registro.mentreAperta = [&](const Passaggio &) { prova.db.esegui(u"DELETE FROM prot_reg_att"_s); };
        Pilota menu(prova.sessione, u"frmProtMenu");
        const QString file = u"Nuovi file (2) da inserire sul protocollo in INGRESSO"_s;
        QCOMPARE(menu.testo(u"lblNotifiche"), u"Nuove notifiche (1) presenti sul protocollo in INGRESSO\n"_s + file);
        menu.premi(u"cmdProtocolloIN");
        QVERIFY(registro.ricevuto().dati.come<RichiestaProtocollo>().nuoveNotifiche);
        QCOMPARE(menu.testo(u"lblNotifiche"), file);

        prova.impostazioni.imposta(Impostazioni::ProtocolloPercorsoI, arrivi.filePath(u"manca"_s));
        QVERIFY(Pilota(prova.sessione, u"frmProtMenu").aperta());
        QVERIFY(prova.dialogo.detti().join(u' ').endsWith(u"non è al momento raggiungibile!"));
    }

    void toolsFollowSettingsAndLevel()
    {
        RegistroProva prova;
        Controfigura stampe(u"frmProtStampa");
        // The setting changes while the print window is open. The hidden mnuGiornaliero must
        // therefore be brought up to date on return, without a new menu.
        stampe.mentreAperta = [&](const Passaggio &) {
            prova.impostazioni.imposta(Impostazioni::ProtocolloInformatico, 1);
        };
        prova.sessione.utente.livello = u"2"_s;
        prova.sessione.utente.powerUser = true;
        Pilota menu(prova.sessione, u"frmProtMenu");
        QVERIFY(!menu.visibile(u"mnuGiornaliero"));
        menu.premi(u"cmdStampa0");
        menu.premi(u"mnuGiornaliero");
        QCOMPARE(stampe.ricevuto().operazione, u"3"_s);
        QVERIFY(!menu.attivo(u"mnuAttivita") && !menu.visibile(u"mnuUnita"));

        prova.sessione.utente.powerUser = false;
        QVERIFY(!Pilota(prova.sessione, u"frmProtMenu").attivo(u"mnuFascicoli"));
    }

    void aWorkflowKeepsItsUsersByWholeLine()
    {
        RegistroProva prova;
        prova.db.esegui(u"DELETE FROM "_s + Utenti::tabella(prova.sessione.edizione));
        // ANNA is also the tail of MARIANNA, so a plain text search would find her in the stored
        // "MARIANNA\r\n" although she is not there. Codes have to be compared by whole line, each
        // ended by its own \r\n.
        for (const QString &codice : {u"ANNA"_s, u"MARIANNA"_s})
            Utenti::crea(prova.db, prova.sessione.edizione, {.codice = codice, .livello = u"1"_s}, u"segretissima"_s);
        prova.db.esegui(u"INSERT INTO prot_workflow (id_workflow, ds_workflow, Utenti) VALUES (1, 'Quote', ?)"_s,
                        u"MARIANNA\r\n"_s);
        Pilota workflow(prova.sessione, u"frmProtWorkflow");
        workflow.premi(u"cmdModifica");
        workflow.segna(u"so_lstUtenti", 0);
        workflow.premi(u"cmdConferma");
        QCOMPARE(colonnaDi(prova.db, u"SELECT Utenti FROM prot_workflow"_s), QStringList{u"ANNA\r\nMARIANNA\r\n"_s});
    }

    void anOperatorHasOneGrantForEachUnit()
    {
        RegistroProva prova;
        Utenti::crea(prova.db, prova.sessione.edizione, {.codice = u"ANNA"_s, .livello = u"2"_s}, u"segretissima"_s);
        Pilota unita(prova.sessione, u"frmProtUO");
        unita.premi(u"cmdInserisce");
        unita.scrivi(u"uo_so_txtDescrizione", u"Tesoreria");
        unita.premi(u"cmdConferma");
        // The first two rounds give ANNA one grant for Tesoreria and one without a unit. The third
        // repeats the second and is refused, which leaves the row in editing until cmdAnnulla and
        // the grid with 2 rows.
        for (const QString &quale : {u"Tesoreria"_s, QString(), QString()}) {
            unita.premi(u"cmdInserisceSic");
            unita.scegli(u"so_cmbOperatore", u"ANNA");
            unita.scegli(u"sf_cmbUO", quale);
            unita.premi(u"cmdConferma");
        }
        QCOMPARE(prova.dialogo.detti(), QStringList{u"L'utente è già presente in archivio!"_s});
        unita.premi(u"cmdAnnulla");
        QCOMPARE(unita.righe(u"grdSicurezza"), 2);
        // Even with the deletion confirmed the unit stays, for ANNA's grant refers to it by now.
        prova.dialogo.rispondi(Risposta::Si);
        unita.premi(u"cmdCancella");
        QCOMPARE(prova.dialogo.detti().back(), u"L'argomento è utilizzato nei protocolli !"_s);
    }
};

PROVA(TestMenu)
#include "test_menu.moc"
