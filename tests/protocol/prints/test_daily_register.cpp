/*
 * Tests the daily protocol register from the question to the PDF: which day comes next, which
 * numbers and how many changes it takes in, and what makes a run refuse. Each test builds its own
 * Segreteria, where the last register ends at 14, entries 15 to 17 belong to Friday 13/03/2026 and
 * today is 16/03/2026. Answers are queued before the call that asks for them, through premi() or
 * rispondi(). Results are read back from the tables, the PDF and the messages. Some tests put a
 * shell script in the printer's place to hold up, skip or redirect the printing.
 */
#include "office.h"
#include "protocol/prints/daily/daily_register.h"
#include "protocol/service/logs.h"
#include "protocol/service/numbering.h"
#include "protocol/service/register_data.h"
#include "support/stand_in.h"
#include "support/test_main.h"

using namespace Protocollo;
using enum Risposta;

namespace {

// Leaves out the register that is there from the start, with id 1. A row such as "15 17 1" gives
// the first number, the last number and the count of changes.
const QString registri = u"SELECT prot_ini || ' ' || prot_fin || ' ' || nr_var FROM prot_rgp WHERE id_rgp > 1"_s;

// Puts a script in the report printer's place; $VERO is the real one.
void alPostoDelloStampatore(Segreteria &prova, const QString &comandi)
{
    const QString script = prova.sessione.cartelle.padre() + u"Lindovar"_s;
    // VERO must be filled in while the program folder still names the real printer, which is why
    // that folder is changed last. One arg() call replaces both places in a single pass, so a
    // percent sign in the commands isn't taken for a placeholder.
    scriviFile(script,
               u"#!/bin/sh\nVERO='%1Lindovar'\n%2\n"_s.arg(prova.sessione.cartelle.programma, comandi).toUtf8());
    // The shell has to read the script and the system has to execute it, so both permissions are
    // needed.
    QFile::setPermissions(script, QFile::ReadOwner | QFile::ExeOwner);
    prova.sessione.cartelle.programma = prova.sessione.cartelle.padre();
}

} // namespace

class TestDailyRegister : public QObject
{
    Q_OBJECT

private slots:
    void thePreviewKeepsTheWindowFromClicks()
    {
        Segreteria prova;
        alPostoDelloStampatore(prova, u"while [ ! -e \"$0.chiusa\" ]; do sleep 0.05; done"_s);
        Database altra(prova.db.percorso());
        const auto finestra = prova.apri(3);
        QWidget *sua = finestra->finestra();
        const QWidget *ultime = finestra->trova(u"chkUltime");
        // The click goes to the native window, at the place where the check box lies, so it takes
        // the same way as a user's click and can be held back there.
        const auto clic = [&] {
            QTest::mouseClick(sua->windowHandle(), Qt::LeftButton, {},
                              ultime->mapTo(sua, QPoint(8, ultime->height() / 2)));
        };
        // Runs from the event loop while the click on cmdStampaRGP is still waiting for the
        // printer. Creating the file at the end is what lets the script finish; without it the
        // test would hang.
        QTimer::singleShot(0, sua, [&] {
            clic();
            QCOMPARE(rifiutoDi([&] { const BloccoNumerazione blocco(altra); }),
                     QString()); // nor the others from writing
            scriviFile(prova.sessione.cartelle.programma + u"Lindovar.chiusa"_s, {});
        });
        finestra->trova<QPushButton>(u"cmdStampaRGP")->click(); // the driver would let the timer run too early
        QVERIFY(finestra->spuntato(u"chkUltime"));
        // The same click now clears the box. This shows that the earlier one was aimed well and
        // had no effect because the window was held, not because it missed.
        clic();
        QVERIFY(!finestra->spuntato(u"chkUltime"));
        QCOMPARE(prova.leggi(u"SELECT attivita FROM prot_reg_att"_s),
                 QStringList{u"Attivato stampa del registro di protocollo del 13/03/2026"_s});
        // Printing an existing register is logged as an activity but adds no row: 14 is still the
        // one last number in the table.
        QCOMPARE(prova.leggi(u"SELECT prot_fin FROM prot_rgp"_s), QStringList{u"14"_s});
    }

    void anAttachmentThatCantBeReadKeepsNoDayOpen()
    {
        Segreteria prova;
        const QString rotto = Protocollo::cartellaAllegati(prova.sessione, {2026, 0, 16, u"OUT"_s}) + u"/rotto.pdf"_s;
        creaCartella(QFileInfo(rotto).path());
        QVERIFY(QFile::link(u"/proc/self/mem"_s, rotto)); // opens, but can't be read
        const auto finestra = prova.apri(3);
        // The second question names the unreadable file. No leaves the day unproduced, so the
        // table still ends at 14; the Si further down accepts a register that says the hash can't
        // be computed, while the readable attachment keeps its own.
        QVERIFY(prova.premi(*finestra, u"cmdNuovoRGP"_s, {Si, No}).contains(rotto));
        QCOMPARE(prova.leggi(u"SELECT prot_fin FROM prot_rgp"_s), QStringList{u"14"_s});
        prova.premi(*finestra, u"cmdNuovoRGP"_s, {Si, Si});
        const QString testo = testoDelPdf(leggiFile(prova.pdf()));
        QVERIFY2(testo.contains(u"rotto.pdf [impronta non calcolabile]")
                     && testo.contains(u"domanda.txt [Impronta:BA78"),
                 qPrintable(testo));
    }

    void daysFollowOneAnother()
    {
        Segreteria prova;
        const auto finestra = prova.apri(3);
        QVERIFY(!finestra->attivo(u"cmdVisRGP") && !finestra->visibile(u"cmdInviaRGP"));
        // premi() hands back the text that was shown, here the question. The last register ended
        // at 14, so Friday's runs from 15 to 17.
        QVERIFY(prova.premi(*finestra, u"cmdNuovoRGP"_s, {Si})
                    .endsWith(u"per il 13/03/2026, dal protocollo 15 al protocollo 17 (variazioni 1)?"));
        QCOMPARE(prova.dialogo.documenti(), QStringList{prova.pdf()});
        const QString testo = testoDelPdf(leggiFile(prova.pdf()));
        for (const QString &atteso :
             {u"Domanda d'iscrizione"_s, u"Circolare"_s, u"Oggetto corretto"_s,
              u"domanda.txt [Impronta:BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD]"_s})
            QVERIFY2(testo.contains(atteso), qPrintable(testo));
        QVERIFY(!testo.contains(u"Interna") && !testo.contains(u"giovedì"));
        QCOMPARE(prova.leggi(u"SELECT id_prot FROM prot_rgp_reg WHERE id_rgp = 2"_s).join(u' '), u"15 16 17");
        QCOMPARE(prova.premi(*finestra, u"cmdNuovoRGP"_s),
                 u"Attenzione, non esistono movimenti di protocollo successivi al 13/03/2026");

        // Today has only a change: it isn't over yet, and carries the last number on.
        prova.db.esegui(u"INSERT INTO prot_reg_mod (anno, mese, id_prot, tipo, dataora) "
                        "VALUES (2026, 0, 15, 'IN', '2026-03-16 09:00:00')"_s);
        // With this setting off, a register for the current day is refused until the day is over;
        // with it on, the same data goes through after a second Si.
        prova.impostazioni.imposta(Impostazioni::ProtocolloRgpOggi, false);
        QCOMPARE(prova.premi(*finestra, u"cmdNuovoRGP"_s),
                 u"Attenzione, non sono ancora scaduti i termini per l'invio del registro del 16/03/2026");
        prova.impostazioni.imposta(Impostazioni::ProtocolloRgpOggi, true);
        QVERIFY(prova.premi(*finestra, u"cmdNuovoRGP"_s, {Si, Si}).endsWith(u"per il 16/03/2026 (variazioni 1)?"));
        // The second register has a change but no new entry, so 17 stands as both its first and
        // its last number.
        QCOMPARE(prova.leggi(registri), QStringList({u"15 17 1"_s, u"17 17 1"_s}));
        QVERIFY(!finestra->attivo(u"cmdVisRGP"));
        finestra->vaiA(u"grdRGP", 2);
        QVERIFY(prova.premi(*finestra, u"cmdVisRGP"_s).startsWith(u"Registro di protocollo non trovato!"));
    }

    // One register lists each change: also those made after their day was closed, with their own time.
    void aChangeAfterTheRegisterStandsInTheNextOne()
    {
        Segreteria prova;
        // Queues three answers, enough for whichever questions a run asks, and returns the day
        // that was produced.
        const auto produci = [&] {
            for (int risposta = 0; risposta < 3; ++risposta)
                prova.dialogo.rispondi(Si);
            return ElaboraRGP(prova.sessione, {}, false);
        };
        const auto annota = [&](const Chiave &chiave, const QString &modifica) {
            RegProtModifica(prova.sessione, chiave, modifica);
        };
        produci();
        prova.voce(18, u"IN"_s, {}, prova.dialogo.oggi());
        annota({2026, 0, 18, u"IN"_s}, u"Prima"_s);
        QCOMPARE(produci(), QDate(2026, 3, 16));
        // The register of the 16th is already closed, so these two changes fall to that of the
        // 17th. Today is still the 16th, so the run is refused until the clock is moved to the
        // 18th.
        annota({2026, 0, 18, u"IN"_s}, u"Annullato"_s);
        annota({2003, 4, 7, u"OUT"_s}, u"Di un mese"_s);
        QVERIFY(rifiutoDi(produci).contains(u"termini per l'invio del registro del 17/03/2026"));
        prova.dialogo.impostaAdesso(QDateTime(QDate(2026, 3, 18), QTime(9, 0)));
        QCOMPARE(produci(), QDate(2026, 3, 17));
        // Friday has 15 to 17 with one change, the 16th has entry 18 with one change, and the 17th
        // has no entry of its own: it repeats 18 and counts the two late changes.
        QCOMPARE(prova.leggi(registri), QStringList({u"15 17 1"_s, u"18 18 1"_s, u"18 18 2"_s}));
        QCOMPARE(prova.leggi(u"SELECT group_concat(id_rgp, ' ') FROM prot_reg_mod WHERE tipo <> 'INT'"_s),
                 QStringList{u"2 3 4 4"_s});
        // The key {2003, 4, 7, OUT} is printed as "OUT 7/2003 (mese 4)". The late changes keep the
        // time at which they were made on the 16th, though they stand in the register of the 17th.
        const QString testo = testoDelPdf(leggiFile(prova.pdf(u"20260317"_s)));
        QVERIFY2(testo.contains(u"OUT 7/2003 (mese 4)") && testo.contains(u"16/03/2026 10:30"), qPrintable(testo));
    }

    void theFirstRegisterOfChangesAloneCarriesTheLastNumber()
    {
        // With the entries above 14 deleted, the last number left is 14 and the register reads "14
        // 14 1"; with no entries at all it reads "0 0 1".
        for (const auto &[sql, atteso] :
             {std::pair(u"DELETE FROM prot_registrazione WHERE id_prot > 14"_s, u"14 14 1"_s),
              {u"DELETE FROM prot_registrazione"_s, u"0 0 1"_s}}) {
            Segreteria prova;
            prova.db.eseguiTutti(u"DELETE FROM prot_rgp; DELETE FROM prot_rgp_reg;"_s + sql);
            // Both register tables have been emptied, so the first day can't follow from an
            // earlier register and has to come from this setting. Without it the run is refused,
            // as refusalsLeaveNothing() shows.
            prova.impostazioni.imposta(Impostazioni::DataProtocolloInformatico, prova.venerdi);
            prova.dialogo.rispondi(Si);
            ElaboraRGP(prova.sessione, {}, false);
            QCOMPARE(prova.leggi(u"SELECT prot_ini || ' ' || prot_fin || ' ' || nr_var FROM prot_rgp"_s),
                     QStringList{atteso});

            // Number 342 doesn't follow 14 or 0, yet the day must be produced: after a first
            // register made of changes alone, the numbering may start anywhere.
            prova.voce(342, u"IN"_s, u"La prima"_s, prova.dialogo.oggi()); // the office had numbered elsewhere
            prova.dialogo.rispondi(Si);
            prova.dialogo.rispondi(Si);
            QCOMPARE(ElaboraRGP(prova.sessione, {}, false), prova.dialogo.oggi());
        }
    }

    void refusalsLeaveNothing()
    {
        // Each statement spoils the starting data in one way and is paired with a piece of the
        // expected message. In the case of last year's register, 15 to 17 become 1 to 3 after a
        // register ending at 900: the restart at 1 must not count as a break in the sequence, so
        // the wrong date of number 1 is what gets reported. The trigger makes a write to the
        // detail table fail during the run.
        const std::vector<std::pair<QString, QString>> casi{
            {u"DELETE FROM prot_registrazione WHERE id_prot = 16"_s,
             u"mancante: 16\r\nNumeri mancanti: 16. Per inserirli, con la data del 13/03/2026, premere Alt+W"_s},
            {u"DELETE FROM prot_registrazione WHERE id_prot = 15"_s, u"non in sequenza col registro precedente: 14"_s},
            {u"UPDATE prot_registrazione SET dt_protocollo = '2026-03-20' WHERE id_prot = 16"_s,
             u"correggere la data del protocollo 0000016 del 20/03/2026"_s},
            {u"UPDATE prot_rgp SET prot_fin = 900;" // of last year
             "UPDATE prot_registrazione SET id_prot = id_prot - 14 WHERE id_prot > 14;"
             "UPDATE prot_registrazione SET dt_protocollo = '2026-03-20' WHERE id_prot = 1"_s,
             u"correggere la data del protocollo 0000001 del 20/03/2026"_s},
            {u"DELETE FROM prot_rgp"_s, u"data di partenza del registro giornaliero di protocollo non impostata!"_s},
            {u"UPDATE prot_registrazione SET mese = 3 WHERE id_prot = 17"_s, u"numerazione protocollo doppia"_s},
            {u"CREATE TRIGGER guasto BEFORE INSERT ON prot_rgp_reg BEGIN SELECT RAISE(ABORT, 'disco pieno'); END"_s,
             u"disco pieno"_s}};
        for (const auto &[sql, atteso] : casi) {
            Segreteria prova;
            prova.db.eseguiTutti(sql);
            prova.dialogo.rispondi(Si);
            const QString rifiuto = rifiutoDi([&] { ElaboraRGP(prova.sessione, {}, false); });
            QVERIFY2(rifiuto.contains(atteso), qPrintable(sql + rifiuto));
            // A refusal must leave neither a register row nor a PDF, even when it comes from the
            // database in the middle of writing.
            QVERIFY(prova.leggi(registri).isEmpty() && !QFileInfo::exists(prova.pdf()));
        }

        Segreteria prova;
        // This printer reports success but makes no PDF. The exit code alone must not be enough
        // for the register to be recorded.
        alPostoDelloStampatore(prova, u"true"_s);
        QVERIFY(prova.premi(*prova.apri(3), u"cmdNuovoRGP"_s, {Si}).contains(u"si sono verificati errori"));
        QVERIFY(prova.leggi(registri).isEmpty());
    }

    // A restored register has lost the row, and the PDF lies there still.
    void aLostRegisterIsMadeAgain()
    {
        Segreteria prova;
        scriviFile(prova.pdf(), "di prima");
        prova.dialogo.rispondi(Si);
        ElaboraRGP(prova.sessione, {}, false);
        QVERIFY(leggiFile(prova.pdf()).startsWith("%PDF"));
        // The PDF found in the way isn't overwritten: it is moved, under its own file name, into a
        // new folder whose name begins with RGP_. If there were no such folder, value(0) would be
        // empty and the comparison below would fail.
        const QDir messi(prova.sessione.cartelle.scan() + u"SenzaProtocollo"_s);
        const QString suo = messi.filePath(messi.entryList({u"RGP_*"_s}).value(0));
        QCOMPARE(leggiFile(suo + u'/' + QFileInfo(prova.pdf()).fileName()), "di prima");

        // Here the row is still in the table, though under an earlier date. In that case the run
        // refuses because of the existing PDF instead of setting it aside.
        prova.db.esegui(u"UPDATE prot_rgp SET dt_protocollo = '2026-03-01' WHERE id_rgp > 1"_s);
        prova.dialogo.rispondi(Si);
        QVERIFY(rifiutoDi([&] { ElaboraRGP(prova.sessione, {}, false); }).contains(u"esiste già una copia"));
    }

    void twoWorkstations()
    {
        Segreteria prova;
        {
            Database altra(prova.db.percorso());
            // The lock lasts until the end of this block, and is released before the connection it
            // was taken on is closed.
            const BloccoNumerazione blocco(altra);
            QVERIFY(prova.premi(*prova.apri(3), u"cmdNuovoRGP"_s, {Si}).contains(u"non è in grado di bloccare i dati"));
        }
        // The other one produces the day while this one's question is open.
        struct Lento : DialogoProva
        {
            // Called from inside the question, so the other workstation acts after this run has
            // worked out its proposal and before it gets the answer.
            std::function<void()> intanto;
            Risposta domanda(const QString &, const QString &, std::initializer_list<Risposta>, Icona,
                             std::optional<Risposta>) override
            {
                intanto();
                return Si;
            }
        } lento;
        lento.intanto = [&] { prova.premi(*prova.apri(3), u"cmdNuovoRGP"_s, {Si}); };
        const Sessione &s = prova.sessione;
        // The same session as prova's except for the dialog, so both runs work on the same
        // database and folders.
        const Sessione seconda{s.db, s.schema, s.edizione, s.collegio, s.cartelle, s.impostazioni, lento, s.utente};
        // The run that was overtaken must notice that its proposal no longer holds. One register
        // remains, and its PDF is still the one made by the other workstation.
        QVERIFY(rifiutoDi([&] { ElaboraRGP(seconda, {}, false); }).contains(u"incongruenza"));
        QCOMPARE(prova.leggi(registri), QStringList{u"15 17 1"_s});
        QVERIFY(testoDelPdf(leggiFile(prova.pdf())).contains(u"Circolare"));
    }

    void printByDatesAcrossTheNewYear()
    {
        Segreteria prova;
        prova.voce(900, u"IN"_s, u"Auguri"_s, {2025, 12, 30});
        // Brings 15 to 17 down to 2 to 4, while the entry of December keeps 900. Numbers across
        // the new year are then no longer in rising order, so a selection by number alone would go
        // wrong.
        prova.db.esegui(u"UPDATE prot_registrazione SET id_prot = id_prot - 13 WHERE anno = 2026"_s);
        const QString pdf = prova.sessione.cartelle.padre() + u"vista.pdf"_s;
        // Adds lines to the parameter file the printer receives, so that the output goes to a PDF
        // the test can read, then runs the real printer without a screen. ProtFin=4 is the shifted
        // 17.
        alPostoDelloStampatore(
            prova,
            u"printf 'PdfPathName=%1\\nProtFin=4\\nNumRec=1' >> \"$1\"; \"$VERO\" \"$1\" -platform offscreen"_s.arg(
                pdf));
        const auto finestra = prova.apri(2);
        QCOMPARE(prova.premi(*finestra, u"cmdStampaGG"_s), u"Occorre indicare le date di elaborazione!");
        finestra->scrivi(u"mskDataDal", u"01/12/2025");
        finestra->scrivi(u"mskDataAl", u"31/03/2026");
        QCOMPARE(prova.premi(*finestra, u"cmdStampaGG"_s), QString());
        // Number 900 is above the last number, 4, and must be printed all the same, because its
        // date lies in the range.
        QVERIFY(testoDelPdf(leggiFile(pdf)).contains(u"Auguri"));

        const auto attivita = prova.apri(4);
        attivita->scegli(u"cmbVisUtente", u"PROVA");
        QCOMPARE(attivita->colonna(u"grdAttivita", u"attivita"),
                 QStringList{u"Attivato stampa del registro di protocollo dal 01/12/2025 al 31/03/2026"_s});
    }

    void listsAreWrittenOut()
    {
        Segreteria prova;
        prova.db.eseguiTutti(
            u"INSERT INTO prot_liste VALUES (7, 'Enti');"
            "UPDATE prot_registrazione SET tipo_corrispondente = 'L', id_corrispondente = 7;"
            "INSERT INTO prot_sviluppo_liste VALUES (2026, 0, 16, 7, 'C', 1), (2026, 0, 16, 7, 'A', 1)"_s);
        // The setting decides how a list is written: 0 gives its name, 1 its first component, and
        // -1 all its components, one to a line. Since the three rounds share one database, finding
        // a single row each time also shows that ProtGG is filled afresh.
        for (const auto &[sviluppo, atteso] :
             {std::pair(0, u"Enti"_s), {1, u"COMUNE"_s}, {-1, u"COMUNE\r\nROSSI ANNA (Ravi  101)"_s}}) {
            prova.impostazioni.imposta(Impostazioni::ProtSviluppoListe, sviluppo);
            QCOMPARE(ElaboraProt(prova.sessione, {prova.venerdi, prova.venerdi}), 15);
            QCOMPARE(prova.leggi(u"SELECT mittente_destinatario FROM ProtGG WHERE id_prot = 16"_s),
                     QStringList{atteso});
        }
    }

    void labelsAndNotifications()
    {
        Segreteria prova;
        prova.impostazioni.imposta(Impostazioni::ProtocolloSicurezza, 1);
        // Two entries of the same day for different users. With the security setting at 1, PROVA's
        // label query must return 18 and not LUCIA's 19.
        prova.voce(18, u"IN"_s, {}, prova.dialogo.oggi(), {{u"cd_utente"_s, u"PROVA"_s}});
        prova.voce(19, u"IN"_s, {}, prova.dialogo.oggi(), {{u"cd_utente"_s, u"LUCIA"_s}});
        // Takes the place of the label form and keeps what is passed to it, so it has to exist
        // before the button is pressed.
        const Controfigura etichette(u"frmetch1");
        const auto finestra = prova.apri(6);
        finestra->scrivi(u"mskPrimaEtichetta", u"5");
        finestra->premi(u"cmdStampaGG");
        const auto richiesta = etichette.ricevuto().dati.come<EtichetteProtocollo>();
        // The request carries a query, not a list of numbers, so it is run here as a subselect
        // with its own values bound.
        const Condizione sql = PreparaQueryStampa(prova.sessione, richiesta.QryProtocollo);
        QCOMPARE(colonnaDi(prova.db, u"SELECT id_prot FROM (%1)"_s.arg(sql.testo), sql.valori), QStringList{u"18"_s});
        QCOMPARE(richiesta.PrimaEtichetta, 5);

        prova.db.esegui(u"INSERT INTO prot_reg_att (anno, id_prot, tipo, cd_utente, cd_notifica) "
                        "VALUES (2026, 18, 'IN', 'LUCIA', 'S')"_s);
        const auto attivita = prova.apri(4);
        QVERIFY(!attivita->visibile(u"cmdAggNotifica"));
        attivita->scegli(u"cmbVisUtente", u"LUCIA");
        attivita->vaiA(u"grdAttivita", 0);
        QCOMPARE(attivita->cella(u"grdAttivita", 0, u"protocollo"), u"IN 18/ 2026");
        // The notification starts as S. Each press flips it, so the first gives L and the second
        // gives S again.
        for (const QString &stato : {u"L"_s, u"S"_s}) {
            prova.premi(*attivita, u"cmdAggNotifica"_s, {Si});
            QCOMPARE(attivita->cella(u"grdAttivita", 0, u"cd_notifica"), stato);
        }
    }
};

// The .moc file is included below because a class with Q_OBJECT is defined in this source file and
// not in a header.
PROVA(TestDailyRegister)
#include "test_daily_register.moc"
