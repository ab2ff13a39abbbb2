/*
 * Checks the topic tree and the file tree, both in their windows and directly through
 * TabellaAlbero and Fascicoli. Ufficio fills the two tables with small hierarchies whose keys the
 * slots use as plain numbers. A tree is compared as one line of text made by rami, and names are
 * typed into it with battezza. The slots cover editing, searching, closing, picking and exporting,
 * and what a user's rights leave visible.
 */
#include "core/setting_names.h"
#include "platform/sheets/sheet_reader.h"
#include "protocol/directory/trees/files.h"
#include "protocol/directory/trees/tree_editor.h"
#include "protocol/service/file_assignment.h"
#include "protocol/service/pickers.h"
#include "protocol/service/requests.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_entries.h"
#include "support/test_main.h"

using namespace Protocollo;

namespace {

// In both trees a child has a lower key than its parent.
struct Ufficio : RegistroProva
{
    // The topics are Albo 5 > Domande 2 > Nuove domande 1, beside Quote 7; the files are Assemblee
    // 3 > Verbali 1, beside Vuoto 4. Code that builds a tree in ascending key order meets the
    // child before the parent it hangs from.
    Ufficio()
    {
        impostazioni.imposta(Impostazioni::ProtocolloInformatico, 1);
        impostazioni.imposta(Impostazioni::ProtocolloArgomentiMultilivello, 1);
        db.eseguiTutti(u"INSERT INTO prot_contenuti (id, descr, id_padre) "
                       "VALUES (5, 'Albo', NULL), (2, 'Domande', 5), (1, 'Nuove domande', 2), (7, 'Quote', NULL);"
                       "INSERT INTO fascicoli (id_fascicolo, ds_fascicolo, id_fascicolo_rif) "
                       "VALUES (3, 'Assemblee', NULL), (1, 'Verbali', 3), (4, 'Vuoto', NULL)"_s);
    }
};

// Writes a node as its text followed by its children in brackets, by recursion; a leaf has no
// brackets. The invisible root has no text of its own, so a whole tree starts with a bracket:
// "(Albo, Quote(Morosità))".
QString rami(const QTreeWidgetItem *nodo)
{
    QStringList figli;
    for (int i = 0; i < nodo->childCount(); ++i)
        figli << rami(nodo->child(i));
    return nodo->text(0) + (figli.isEmpty() ? QString() : u'(' + figli.join(u", ") + u')');
}

// Types into the box that is open in the tree.
void battezza(Pilota &finestra, QStringView nome)
{
    finestra.digita(u"txtNome", nome);
    finestra.tasto(Qt::Key_Return);
    // Runs the event loop for a moment, so that what the Return key has set off can finish before
    // the caller looks at the tree.
    QTest::qWait(20);
}

} // namespace

class TestTrees : public QObject
{
    Q_OBJECT

private slots:
    void topicsAreEditedInTheTree()
    {
        Ufficio prova;
        Pilota argomenti(prova.sessione, u"frmProtContenuti");
        argomenti.scegli(u"tabContenuti", u"Classificazione Multilivello");
        auto *albero = argomenti.trova<AlberoModificabile>(u"tvwContenuti");
        const auto visto = [albero] { return rami(albero->invisibleRootItem()); };
        QCOMPARE(visto(), u"(Albo(Domande(Nuove domande)), Quote)"_s);

        argomenti.premi(u"cmdNuovo");
        // A blank name leaves no topic behind: the next comparison shows Morosità as the sole
        // addition.
        battezza(argomenti, u" ");
        albero->setCurrentItem(albero->trova(7));
        argomenti.premi(u"mnuInserisci");
        battezza(argomenti, u"Morosità");
        QCOMPARE(visto(), u"(Albo(Domande(Nuove domande)), Quote(Morosità))"_s);
        // The new key is one above the highest, 7 + 1, so the blank attempt has not used up a
        // number either.
        QCOMPARE(albero->corrente(), 8);

        // Topic 1 lies below 5 by way of 2, so this move would close a ring. The refusal comes as
        // an exception, whose text rifiutoDi returns.
        QVERIFY(rifiutoDi([&] { albero->sposta(5, 1); }).startsWith(u"Non è possibile spostare"));
        prova.dialogo.rispondi(Risposta::Si);
        // Domande takes its child along: the whole branch changes parent, not the single node.
        albero->sposta(2, 7);
        QCOMPARE(visto(), u"(Albo, Quote(Domande(Nuove domande), Morosità))"_s);

        // Reading the messages also empties the list, so the check after the search sees nothing
        // from the moves above.
        prova.dialogo.detti();
        albero->setCurrentItem(albero->trova(5));
        argomenti.scrivi(u"txtCerca", u"DOMANDE");
        // From Albo the search finds Domande (2), then Nuove domande (1), whatever the case of the
        // letters. The third press finds no more, says "Fine ricerca" and stays on 1; the fourth
        // starts again and comes back to 2.
        for (const int trovato : {2, 1, 1, 2}) {
            argomenti.premi(u"cmdCerca");
            QCOMPARE(albero->corrente(), trovato);
        }
        QCOMPARE(prova.dialogo.detti(), QStringList{u"Fine ricerca"_s});

        prova.dialogo.rispondi(Risposta::Si);
        // The search has left Domande current. Closing it closes Nuove domande below it too, and
        // both disappear from the tree while their rows stay in the table with fl_chiuso set.
        argomenti.premi(u"mnuChiudi");
        QCOMPARE(visto(), u"(Albo, Quote(Morosità))"_s);
        QCOMPARE(colonnaDi(prova.db, u"SELECT id FROM prot_contenuti WHERE fl_chiuso ORDER BY id"_s).join(u' '),
                 u"1 2"_s);
    }

    void aTopicInUseStays()
    {
        Ufficio prova;
        registra(prova, {2026, 0, 1, u"IN"_s});
        // Puts topic 7 in use by an entry. Topic 2 is in no entry but has a child, so the two
        // refusals below have different reasons.
        prova.db.esegui(u"INSERT INTO prot_reg_contenuti VALUES (2026, 0, 1, 'IN', 7)"_s);
        const TabellaAlbero tabella = TabellaAlbero::argomenti();
        QCOMPARE(rifiutoDi([&] { tabella.elimina(prova.db, 7); }),
                 u"Non è consentito eliminare argomenti movimentati!"_s);
        QCOMPARE(rifiutoDi([&] { tabella.elimina(prova.db, 2); }),
                 u"Non è consentito eliminare argomenti non vuoti!"_s);

        Pilota argomenti(prova.sessione, u"frmProtContenuti");
        argomenti.vaiA(u"grdContenuti", u"id", 7);
        prova.dialogo.rispondi(Risposta::Si);
        argomenti.premi(u"cmdCancella");
        QCOMPARE(prova.dialogo.detti().back(),
                 u"L'argomento è utilizzato nei protocolli oppure contiene altri argomenti!"_s);
        // A topic in use can be changed, with a warning, though it cannot be deleted. The window
        // is left in editing on purpose, for the next check needs the row held.
        argomenti.premi(u"cmdModifica");
        QCOMPARE(prova.dialogo.detti(), QStringList{u"Attenzione, l'argomento è utilizzato nei protocolli!"_s});
        // A second connection to the same database plays another workstation: while the window has
        // topic 7 in editing, renaming it from here must throw instead of overwriting.
        Database altra(prova.db.percorso());
        QVERIFY_THROWS_EXCEPTION(RecordInUso, tabella.rinomina(altra, 7, u"Tasse"_s));

        prova.sessione.utente.livello = u"2"_s;
        QVERIFY(!Pilota(prova.sessione, u"frmProtContenuti").attivo(u"cmdInserisce"));
    }

    // With the multilevel setting at 1, as Ufficio leaves it, the picker shows two lists; at 2 it
    // shows a tree with ticks. Both start from the topics in the opening Passaggio.
    void thePickerHasTwoFaces()
    {
        Ufficio prova;
        prova.db.esegui(u"UPDATE prot_contenuti SET fl_chiuso = 1 WHERE id = 1"_s);
        const Passaggio apertura{.dati = SceltaArgomenti{{7}}};
        const auto scelti = [](const Pilota &scelta) { return scelta.esito().dati.come<SceltaArgomenti>().argomenti; };
        Pilota liste(prova.sessione, u"frmProtSelContenuti", apertura);
        // Of the four topics 1 is closed and 7 is chosen already, which leaves 5 and 2 on offer.
        QCOMPARE(liste.righe(u"lstContenutiDisp"), 2);
        liste.apriRiga(u"lstContenutiDisp", 0);
        // Opening a row counts as a confirmed choice at once; cmdAnnulla then withdraws the
        // confirmation.
        QVERIFY(liste.esito().confermato);
        QCOMPARE(scelti(liste), QList({7, 5}));
        liste.premi(u"cmdAnnulla");
        QVERIFY(!liste.esito().confermato);

        prova.impostazioni.imposta(Impostazioni::ProtocolloArgomentiMultilivello, 2);
        Pilota livelli(prova.sessione, u"frmProtSelContenuti", apertura);
        auto *albero = livelli.trova<QTreeWidget>(u"tvwContenuti");
        QTest::mouseClick(albero->viewport(), Qt::LeftButton, {},
                          albero->visualItemRect(albero->topLevelItem(0)).center());
        livelli.segna(u"tvwContenuti", 1, false);
        // In the tree, closing the window confirms what is ticked: the click has added 5, and the
        // cleared row has taken 7 away.
        livelli.chiudi();
        QVERIFY(livelli.esito().confermato);
        QCOMPARE(scelti(livelli), QList({5}));
    }

    void filesShowWhatTheyHoldOnce()
    {
        Ufficio prova;
        registra(prova, {2026, 0, 8, u"OUT"_s},
                 {{u"id_fascicolo"_s, 1}, {u"note"_s, u"Invito"_s}, {u"mittdest_ext"_s, u"Tutti"_s}});
        // Entry 8 reaches file 1 twice, by its own id_fascicolo and by a row here, and must be
        // listed there once. The second row puts it in file 3 as well, where it appears beside
        // Verbali.
        prova.db.eseguiTutti(u"INSERT INTO prot_reg_fascicoli VALUES (2026, 0, 8, 'OUT', 1), (2026, 0, 8, 'OUT', 3);"
                             "INSERT INTO documenti (cd_classe, cd_matr, ds_documento, dt_documento, id_fascicolo) "
                             "VALUES ('C', 1, 'Delega', '2026-01-05', 1), ('X', 0, 'Firme', '2026-04-01', 1)"_s);
        prova.iscritto(u"ROSSI"_s, u"LUCA"_s);
        const Controfigura protocollo(u"frmProtRegistrazione");
        Pilota fascicoli(prova.sessione, u"frmFascicoli");
        auto *albero = fascicoli.trova<AlberoModificabile>(u"tvwFascicoli");
        QCOMPARE(rami(albero->invisibleRootItem()), u"(Assemblee(Verbali), Vuoto)"_s); // read when it is needed
        fascicoli.premi(u"mnuEspandi");
        QCOMPARE(albero->trova(3)->childCount(), 2);
        fascicoli.scrivi(u"txtCerca", u"firme");
        fascicoli.premi(u"cmdCerca");
        QVERIFY(albero->currentItem()->text(0).contains(u"Firme"));
        // Within Verbali, documents and entries are mixed by date: January, March, April. 'Firme'
        // has no member, so its line ends after the dash. The single arg fills both places of %1.
        QCOMPARE(rami(albero->invisibleRootItem()),
                 u"(Assemblee(%1, Verbali(2026-01-05 - Doc. 'Delega' - ROSSI LUCA (Ravi), %1, "
                 "2026-04-01 - Doc. 'Firme' - )), Vuoto)"_s.arg(
                     u"2026-03-16 - Prot.8/2026 del 16/03/2026 - Invito - Tutti"));
        fascicoli.agisci(u"tvwFascicoli", [&] { emit albero->itemActivated(albero->trova(1)->child(1), 0); });
        QCOMPARE(protocollo.ricevuto().operazione, u"OUT"_s);
        QCOMPARE(protocollo.ricevuto().dati.come<RichiestaProtocollo>().numero, 8);

        const QTemporaryDir cartella;
        prova.dialogo.scrivi(cartella.filePath(u"Fascicoli.xls"_s));
        fascicoli.premi(u"mnuEsporta");
        const Foglio foglio = Foglio::leggi(cartella.filePath(u"Fascicoli.xls"_s));
        QCOMPARE(int(foglio.righe.size()), 5);
        QCOMPARE(foglio.testo(2, foglio.colonna(u"Documento")), u"Delega"_s);

        prova.dialogo.detti();
        // An opening with SceltaFascicolo makes the window a picker, which shows no contents.
        // Deletion has to look in the database, since the tree gives no sign that file 1 holds
        // something.
        Pilota scelta(prova.sessione, u"frmFascicoli", {.dati = SceltaFascicolo{1}});
        scelta.premi(u"mnuElimina"); // its content is not shown
        QCOMPARE(prova.dialogo.detti(), QStringList{u"Non è consentito eliminare fascicoli non vuoti!"_s});
        scelta.apriRiga(u"tvwFascicoli", 1);
        QCOMPARE(scelta.esito().dati.come<SceltaFascicolo>().id_fascicolo, 4);
        QVERIFY(!fascicoli.visibile(u"cmdScegli"));
        // The button for choosing is hidden in the ordinary window and also when the second field
        // of SceltaFascicolo is true.
        QVERIFY(!Pilota(prova.sessione, u"frmFascicoli", {.dati = SceltaFascicolo{1, true}}).visibile(u"cmdScegli"));
        Pilota colPulsante(prova.sessione, u"frmFascicoli", {.dati = SceltaFascicolo{1}});
        colPulsante.premi(u"cmdScegli");
        QCOMPARE(colPulsante.esito().dati.come<SceltaFascicolo>().id_fascicolo, 1);
    }

    void filesShowOnlyTheEntriesThatTheUserMaySee()
    {
        Ufficio prova;
        prova.sessione.utente.livello = u"2"_s;
        prova.sessione.utente.powerUser = false;
        const QString io = prova.sessione.utente.codice;
        registra(prova, {2026, 0, 1, u"IN"_s}, {{u"id_fascicolo"_s, 1}, {u"cd_utente"_s, io}});
        registra(prova, {2026, 0, 2, u"OUT"_s}, {{u"id_fascicolo"_s, 1}, {u"cd_utente"_s, u"ALTRO"_s}});
        // The code is stored here without a line end, and the user must still be recognised as
        // belonging to the workflow.
        prova.db.esegui(u"INSERT INTO prot_workflow (id_workflow, ds_workflow, Utenti) VALUES (1, 'Quote', ?)"_s, io);
        prova.db.eseguiTutti(u"UPDATE prot_contenuti SET id_workflow = 1 WHERE id = 7;"
                             "INSERT INTO prot_reg_contenuti VALUES (2026, 0, 2, 'OUT', 7)"_s);
        // Sets the level of secrecy before each reading, so the same two entries are judged by
        // three rules: 0 lets both through, 1 those with the user's own cd_utente, 2 those whose
        // topic belongs to a workflow of his.
        const auto visti = [&](int sicurezza) {
            prova.impostazioni.imposta(Impostazioni::ProtocolloSicurezza, sicurezza);
            QList<int> numeri;
            for (const Fascicoli::Atto &atto : Fascicoli::contenuto(prova.sessione, 1))
                numeri << atto.protocollo.numero;
            return numeri;
        };
        QCOMPARE(visti(0), QList({1, 2}));
        QCOMPARE(visti(1), QList({1})); // his own
        QCOMPARE(visti(2), QList({2})); // those of his workflows

        prova.db.esegui(
            u"INSERT INTO documenti (cd_classe, cd_matr, cd_proc, ds_documento, dt_documento, id_fascicolo) "
            "VALUES ('C', 1, 'PD', 'Esposto', '2026-01-05', 3), ('C', 1, 'SC', 'Delega', '2026-01-05', 3)"_s);
        QCOMPARE(Fascicoli::contenuto(prova.sessione, 3).size(), 2);
        // With nothing but the right to open the protocol, the 'PD' document drops out of file 3
        // and the 'SC' one remains.
        prova.sessione.utente.diritti = {{Area::Protocollo, Aprire}}; // a clerk's who keeps no register
        const std::vector<Fascicoli::Atto> atti = Fascicoli::contenuto(prova.sessione, 3);
        QCOMPARE(atti.size(), 1);
        QCOMPARE(atti.front().oggetto, u"Delega"_s);
    }

    void aClosedFileStaysClosedWhenRenamed()
    {
        Ufficio prova;
        Pilota fascicoli(prova.sessione, u"frmFascicoli");
        // Shows closed files too; otherwise the file would leave the tree on closing and could not
        // be renamed there.
        fascicoli.spunta(u"chkChiusi");
        prova.dialogo.rispondi(Risposta::Si);
        fascicoli.premi(u"mnuChiudi");
        fascicoli.premi(u"mnuRinomina");
        battezza(fascicoli, u"Adunanze");
        // Both rows are still closed after the new name, the renamed file and Verbali, which was
        // closed along with it.
        QCOMPARE(colonnaDi(prova.db, u"SELECT ds_fascicolo FROM fascicoli WHERE fl_chiuso ORDER BY 1"_s).join(u' '),
                 u"Adunanze Verbali"_s);
    }
};

PROVA(TestTrees)
#include "test_trees.moc"
