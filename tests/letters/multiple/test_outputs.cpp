/*
 * Drives the path of outgoing letters from the windows that prepare them to the protocol register,
 * the printer and the sending queue. UfficioLettere supplies the database, the session, the
 * scripted dialogue and the record of what is queued, while Pilota works the windows and
 * Controfigura takes the place of one, keeping what it was handed. A nested window or question
 * comes up while the action that causes it is still running, so its handler and answers have to be
 * registered beforehand. Each test then reads the outcome back from the register, the attachments,
 * the queue and the messages.
 */
#include "letters/multiple/office.h"

#include "letters/engine/outputs.h"
#include "letters/multiple/pdf_tools.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "prints/data/user_report.h"
#include "protocol/automatic/automatic_registration.h"
#include "protocol/entries/card/card.h"
#include "protocol/service/numbering.h"
#include "support/impatient_user.h"

using namespace Protocollo;

// Qt Test calls the private slots itself, and pairs each one with the slot of the same name ending
// in _data, which supplies its rows. No state is kept in the class: a test builds its own
// UfficioLettere, so keys and entry numbers start afresh and can be written out as constants.
class TestUscite : public QObject
{
    Q_OBJECT

private slots:
    // Runs after each test and after each data row. Some tests install a display for long work
    // whose lambdas hold references to their local variables; leaving it in place would let the
    // next test call into variables that are gone.
    void cleanup() { LavoroLungo::mostraCon({}); }
    void treLettereProtocollateEInviate();
    void destinatariEAllegatiDelPrimo_data();
    void destinatariEAllegatiDelPrimo();
    void unaLetteraVaATuttiQuelliDelSuoProtocollo();
    void laPrimaVoceChiusaSiRipresenta();
    void numerazioneOccupata_data();
    void numerazioneOccupata();
    void fermata_data();
    void fermata();
    void chiNonCePiuNonFermaGliAltri();
    void rifiuti_data();
    void rifiuti();
    void stampaEInvioSenzaChiNonHaIlFile();
    void laStampaFermaNonTrattieneLInvio();
    void letteraSingola();
    void senzaDirittoNonSiPreparaNulla();
    void letteraIncompletaSoloMostrata();
    void pdfDaReport();
    void pdfDaFoglio();
    void pdfDalFoglioDeiMorosi();
    void messaggiDiUnaCartella();
};

namespace {

// Files that stand for the letters of these members.
DocumentiInUscita lettere(UfficioLettere &ufficio, const QStringList &cognomi)
{
    DocumentiInUscita documenti;
    for (const QString &cognome : cognomi) {
        const QString file = ufficio.cartella.filePath(u"Lettera %1.txt"_s.arg(cognome));
        scriviFile(file, cognome.toUtf8());
        // Members get their keys in the order of the names, so in an otherwise empty office
        // {ROSSI, VERDI, NERI} become A1, A2 and A3, the values that the tests expect. The surname
        // is also kept beside the key, which lets a test change one without the other.
        documenti.push_back({u"Lettera"_s, file, {{{u"A"_s, ufficio.iscritto(cognome, u"UGO"_s)}, cognome}}});
    }
    return documenti;
}

// Reads the attachments back from the register through a new cDocumento, so it sees what was
// stored and not what a window still holds. The year is fixed at 2026, and numero counts from 1
// within the outgoing entries.
QString allegatiDi(UfficioLettere &ufficio, int numero)
{
    return cDocumento(ufficio.sessione, {2026, 0, numero, u"OUT"_s}).nomi().join(u',');
}

// Searches the children of the open entry window and stops at the first SchedaVoce. The reference
// belongs to that window, so use it only inside the handler, before the window closes. Finding
// none throws, which ends the test with a reason instead of a null access.
SchedaVoce &scheda(Pilota &voce)
{
    for (QWidget *controllo : voce.finestra()->findChildren<QWidget *>()) {
        if (auto *trovata = dynamic_cast<SchedaVoce *>(controllo))
            return *trovata;
    }
    throw std::logic_error("no card");
}

// Gives one string for each recipient, type letter then key: "A2" is the party of type A with key
// 2. Ordering by id_prot makes the list show the sequence in which the entries were made.
const QString destinatari =
    u"SELECT tipo_corrispondente || id_corrispondente FROM prot_registrazione ORDER BY id_prot"_s;

} // namespace

// Follows three letters through the whole run: one entry confirmed in its window, the others made
// after it, then all queued with their archived PDFs. The fourth person in the list is not ticked
// and must appear nowhere.
void TestUscite::treLettereProtocollateEInviate()
{
    UfficioLettere ufficio;
    const Controfigura riepilogo(u"frmTextBox");
    Pilota finestra(ufficio.sessione, u"frmStampeMultiple",
                    ufficio.elenco({u"ROSSI MARIO"_s, u"BIANCHI ANNA"_s, u"ROSSI MARIO"_s, u"VERDI LUCA"_s}));
    for (const int riga : {0, 1, 2})
        finestra.segna(u"grdElenco", riga);
    finestra.scrivi(u"txtProgressivo", u"25");
    finestra.scegli(u"cmbStampe", u"Verifica dei dati");
    finestra.spunta(u"chkProtocollo");
    finestra.spunta(u"chkVekMailFax");
    // With chkVekMailFax ticked but no kind of sending chosen, the run has to stop at this one
    // message. The same button is pressed again below once chkPEC is ticked.
    finestra.premi(u"cmdStampa0");
    QCOMPARE(ufficio.dialogo.detti(), QStringList{u"Occorre selezionare il tipo di spedizione VekMailFax!"_s});

    finestra.spunta(u"chkPEC");
    finestra.quandoSiApre(u"frmProtRegistrazione", [&](Pilota &voce) {
        QVERIFY(!voce.attivo(u"cmdConfermaContinua"));
        // A limit set to tomorrow makes every temporary file made so far count as old. The letters
        // still waiting for their entry must outlive this cleaning, or the checks on the archived
        // PDFs further down fail.
        eliminaVecchiTemporanei(Cartelle::temporanea(), QDateTime::currentDateTime().addDays(1)); // he went home
        completaLaVoce(ufficio, voce);
        QVERIFY(!voce.aperta());
    });
    finestra.premi(u"cmdStampa0");
    QVERIFY(!ufficio.dialogo.detti().join(u'\n').contains(u"Inserito protocollo"));
    // The rows were ticked as ROSSI, BIANCHI, ROSSI, with keys 1, 2 and 3, yet BIANCHI comes
    // first: entries follow the names, not the rows. The queue below must keep the same order.
    QCOMPARE(colonnaDi(ufficio.db, destinatari), QStringList({u"A2"_s, u"A1"_s, u"A3"_s}));
    QCOMPARE(colonnaDi(ufficio.db, u"SELECT DISTINCT tipo || note FROM prot_registrazione"_s),
             QStringList{u"OUTVerifica dei dati"_s});
    QCOMPARE(ufficio.coda(u"tClasse || id_dest || TIPO || Automatico"_s),
             QStringList({u"C2C1"_s, u"C1C1"_s, u"C3C1"_s}));
    // The two ROSSI MARIO would share one file name, so the second gets a 1 at its end. Without it
    // one letter would overwrite the other.
    const QStringList nomi{u"Verifica dei datiBIANCHIANNA.pdf"_s, u"Verifica dei datiROSSIMARIO.pdf"_s,
                           u"Verifica dei datiROSSIMARIO1.pdf"_s};
    for (int i = 0; i < 3; ++i) {
        QCOMPARE(allegatiDi(ufficio, i + 1), nomi[i]);
        const QString archiviato =
            cDocumento(ufficio.sessione, {2026, 0, i + 1, u"OUT"_s}).allegati().front().FullPathName;
        // Comparing the whole field shows that the queue points at the archived copy, closed by a
        // line end, and that no second file goes with it.
        QCOMPARE(ufficio.coda(u"FilesAuto"_s)[i], archiviato + u"\r\n"_s);
        const QString testo = testoDelPdf(archiviato);
        // The progressive number starts from the 25 typed above and follows the order of the
        // entries: 25 for BIANCHI, 26 and 27 for the two ROSSI. The comparison with i == 0 also
        // fails if BIANCHI's text turns up in another letter.
        QVERIFY2(testo.contains(u"Lettera n. %1"_s.arg(25 + i)) && testo.contains(u"BIANCHI"_s) == (i == 0),
                 qPrintable(testo));
    }
    QVERIFY(riepilogo.ricevuto().testo.endsWith(u"Verifica dei dati [ROSSI MARIO] - Assegnato protocollo n. 0000003"));
    QCOMPARE(ufficio.invio.ricevuto().operazione, u"C"_s);
    QCOMPARE(pdfRimasti(), QStringList());
}

void TestUscite::destinatariEAllegatiDelPrimo_data()
{
    QTest::addColumn<bool>("ancheAgliAltri");
    QTest::addColumn<QString>("coda");
    QTest::newRow("yes") << true << u"C1 S1 C2 S1"_s;
    QTest::newRow("no") << false << u"C1 C2"_s;
}

// What the user adds to the first entry is carried over to the second: the extra attachment in
// both rows, the extra recipient only in the row that says yes. With no, S1 is missing from the
// queue altogether, not just from the second entry.
void TestUscite::destinatariEAllegatiDelPrimo()
{
    QFETCH(bool, ancheAgliAltri);
    UfficioLettere ufficio;
    const Controfigura riepilogo(u"frmTextBox");
    // This person has key 1, the same as the member ROSSI. Only the type letter tells them apart,
    // so C1 and S1 in the expected queue also prove that they are not taken for one recipient.
    ufficio.db.inserisci(u"simpatizzante"_s,
                         {{u"cd_matr"_s, 1}, {u"ds_cognome"_s, u"NERI"_s}, {u"ds_nome"_s, u"IDA"_s}});
    const DocumentiInUscita documenti = lettere(ufficio, {u"ROSSI"_s, u"VERDI"_s});
    Pilota utente;
    utente.quandoSiApre(u"frmProtRegistrazione", [&](Pilota &voce) {
        Voce conAltri = scheda(voce).voce();
        conAltri.aggiungiParte({u"S"_s, 1});
        scheda(voce).mostra(conAltri);
        // Bando.txt belongs to both letters and must reach entry 2. The other two are ROSSI's own
        // letter and the same name with .p7m added, which must stay with entry 1: entry 2 ends up
        // with Bando.txt and Lettera VERDI.txt.
        for (const QString &nome : {u"Bando.txt"_s, u"Lettera ROSSI.txt.p7m"_s, u"Lettera ROSSI.txt"_s})
            scheda(voce).allegati().aggiungi(nome, "x");
        completaLaVoce(ufficio, voce);
        for (const Risposta risposta : {Risposta::Annulla, Risposta::No, ancheAgliAltri ? Risposta::Si : Risposta::No})
            ufficio.dialogo.rispondi(risposta);
    });
    utente.agisci(u"inoltra", [&] {
        Stampe::inoltraDocumenti(ufficio.sessione, documenti, {true, {}, u"E"_s}, nullptr);
    });
    QVERIFY(ufficio.dialogo.finito());
    QCOMPARE(allegatiDi(ufficio, 2), u"Bando.txt,Lettera VERDI.txt"_s);
    QCOMPARE(Voce::leggi(ufficio.sessione, {2026, 0, 2, u"OUT"_s}).parti().size(), ancheAgliAltri ? 2 : 1);
    QTEST(ufficio.coda(u"tClasse || id_dest"_s).join(u' '), "coda");
    // The last row of the queue is for the second letter, so ROSSI's file there would mean that
    // one person's letter was sent to another.
    QVERIFY(!ufficio.coda(u"FilesAuto"_s).last().contains(u"ROSSI"_s));
}

// A single letter whose entry is given eleven more recipients: 1 + 11 = 12 rows must be queued.
// The first names 0 to 10 keep the added VERDI distinct, and the letter's own file name is also
// attached by hand.
void TestUscite::unaLetteraVaATuttiQuelliDelSuoProtocollo()
{
    UfficioLettere ufficio;
    const DocumentiInUscita documenti = lettere(ufficio, {u"ROSSI"_s});
    Pilota utente;
    utente.quandoSiApre(u"frmProtRegistrazione", [&](Pilota &voce) {
        Voce aiConsiglieri = scheda(voce).voce();
        for (int i = 0; i < 11; ++i)
            aiConsiglieri.aggiungiParte({u"A"_s, ufficio.iscritto(u"VERDI"_s, QString::number(i))});
        scheda(voce).mostra(aiConsiglieri);
        scheda(voce).allegati().aggiungi(u"Lettera ROSSI.txt"_s, "x");
        completaLaVoce(ufficio, voce);
    });
    utente.agisci(u"inoltra", [&] {
        Stampe::inoltraDocumenti(ufficio.sessione, documenti, {true, {}, u"E"_s}, nullptr);
    });
    QCOMPARE(ufficio.coda(u"id_dest"_s).size(), 12);
}

void TestUscite::laPrimaVoceChiusaSiRipresenta()
{
    UfficioLettere ufficio;
    const DocumentiInUscita documenti = lettere(ufficio, {u"ROSSI"_s, u"VERDI"_s});
    Pilota utente;
    for (const Risposta interrompe : {Risposta::No, Risposta::Si}) {
        // One handler is registered for each expected opening of the window, and interrompe is
        // captured by value because the loop variable no longer exists when the handler runs.
        utente.quandoSiApre(u"frmProtRegistrazione", [&, interrompe](Pilota &voce) {
            // Two answers at two moments: the Si must be ready before cmdAnnulla, which asks while
            // it is being pressed, and the other one is for the question that follows the closing.
            // No brings the same entry up again, Si ends the run with nothing registered and
            // nothing sent.
            ufficio.dialogo.rispondi(Risposta::Si);
            voce.premi(u"cmdAnnulla");
            ufficio.dialogo.rispondi(interrompe);
        });
    }
    utente.agisci(u"inoltra", [&] {
        Stampe::inoltraDocumenti(ufficio.sessione, documenti, {true, {}, u"E"_s}, nullptr);
    });
    QCOMPARE(ufficio.dialogo.detti().filter(u"non protocollato correttamente"_s).size(), 2);
    QCOMPARE(colonnaDi(ufficio.db, destinatari), QStringList());
    QCOMPARE(ufficio.invio.aperture(), 0);
}

void TestUscite::numerazioneOccupata_data()
{
    QTest::addColumn<bool>("perPoco");
    QTest::newRow("for a moment") << true;
    QTest::newRow("for good") << false;
}

// Another workstation takes hold of the numbering just after the first entry. If it lets go while
// the run is waiting, all three letters are registered; if it does not, A1 stays registered and is
// sent, and the summary counts the other 2 as left out.
void TestUscite::numerazioneOccupata()
{
    QFETCH(bool, perPoco);
    UfficioLettere ufficio;
    const Controfigura riepilogo(u"frmTextBox");
    const DocumentiInUscita documenti = lettere(ufficio, {u"ROSSI"_s, u"VERDI"_s, u"NERI"_s});
    Database altra(ufficio.db.percorso());
    altra.impostaPostazione({u"ANNA"_s, u"PC2"_s});
    // Declared after altra, so it is destroyed before the connection it was built on, also when a
    // check fails and the test returns early.
    std::optional<BloccoNumerazione> blocco;
    LavoroLungo::mostraCon(
        [&](const QString &titolo, int) {
            // The only sign that the run has begun to wait is the title of its display, so the
            // block is released from here. Releasing it earlier would mean that the run never met
            // it.
            if (perPoco && titolo.startsWith(u"Un altro utente"))
                blocco.reset();
            return [](int) { return true; };
        },
        {});
    Pilota utente;
    utente.quandoSiApre(u"frmProtRegistrazione", [&](Pilota &voce) {
        completaLaVoce(ufficio, voce);
        // Taken once the first entry is complete; before that the first entry itself would find
        // the numbering busy, and the expected A1 could not be there.
        blocco.emplace(altra);
        if (!perPoco)
            ufficio.dialogo.rispondi(Risposta::No); // to going on with the others
    });
    utente.agisci(u"inoltra", [&] {
        Stampe::inoltraDocumenti(ufficio.sessione, documenti, {true, {}, u"E"_s}, nullptr);
    });
    QCOMPARE(colonnaDi(ufficio.db, destinatari).join(u' '), perPoco ? u"A1 A2 A3"_s : u"A1"_s);
    QCOMPARE(ufficio.coda(u"ds_dest"_s).size(), perPoco ? 3 : 1);
    if (perPoco)
        return;
    QCOMPARE(ufficio.dialogo.detti().filter(u"Un altro utente ha bloccato"_s).size(), 1);
    QVERIFY(riepilogo.ricevuto().testo.endsWith(u"\n\nLettera [ROSSI] - Assegnato protocollo n. 0000001"));
    QVERIFY(riepilogo.ricevuto().testo.contains(u"non protocollati: 2"_s));
}

// lavoro is the start of the title of the work to stop and dopo the number of steps done at which
// it stops, 0 being at its first report. Only the last row leaves entries behind: two done out of
// three letters.
void TestUscite::fermata_data()
{
    QTest::addColumn<QString>("lavoro");
    QTest::addColumn<int>("dopo");
    QTest::addColumn<QStringList>("protocollati");
    QTest::newRow("reading") << u"Dati della stampa unione"_s << 2 << QStringList();
    QTest::newRow("filling") << u"Preparazione dei PDF"_s << 2 << QStringList();
    QTest::newRow("writing") << u"Scrittura del documento"_s << 0 << QStringList();
    QTest::newRow("converting") << u"LibreOffice"_s << 0 << QStringList();
    QTest::newRow("reports") << u"Genera PDF da report"_s << 1 << QStringList();
    QTest::newRow("registering") << u"Protocollazione"_s << 2 << QStringList{u"A1"_s, u"A2"_s};
}

// Whenever the user stops a run: the entries made are whole and sent, he is told of them and of the others, no letter
// is left.
void TestUscite::fermata()
{
    QFETCH(QString, lavoro);
    QFETCH(int, dopo);
    QFETCH(QStringList, protocollati);
    UfficioLettere ufficio;
    const Controfigura riepilogo(u"frmTextBox");
    const Controfigura report(u"frmStampeUtenteElenco",
                              Passaggio{.dati = ReportUtente{u"DUV_C_Dati.rpt"_s}, .confermato = true});
    Pilota finestra(ufficio.sessione, u"frmStampeMultiple",
                    ufficio.elenco({u"BIANCHI ANNA"_s, u"ROSSI MARIO"_s, u"VERDI LUCA"_s}));
    finestra.premi(u"cmdSeleziona1");
    finestra.scegli(u"cmbStampe", u"Verifica dei dati");
    for (const char16_t *spunta : {u"chkProtocollo", u"chkVekMailFax", u"chkPEC"})
        finestra.spunta(spunta);
    // The outer function is called when a work starts and returns the one asked at each step,
    // where false means stop. For "Protocollazione" and 2 it says true at 0 and 1 and false from 2
    // on; works with other titles run to their end. The inner copy is needed because titolo is
    // only a reference to the caller's string.
    LavoroLungo::mostraCon([&](const QString &titolo,
                               int) { return [=](int fatti) { return !titolo.startsWith(lavoro) || fatti < dopo; }; },
                           {});
    if (!protocollati.isEmpty()) {
        finestra.quandoSiApre(u"frmProtRegistrazione", [&](Pilota &voce) {
            completaLaVoce(ufficio, voce);
            ufficio.dialogo.rispondi(Risposta::Si); // goes on, and is stopped there again
            ufficio.dialogo.rispondi(Risposta::No);
        });
    }
    // Just the "Genera PDF da report" row contains this word. It goes through the menu command,
    // which asks for a confirmation first, while the other rows start from the print button.
    const bool daReport = lavoro.contains(u"report");
    if (daReport)
        ufficio.dialogo.rispondi(Risposta::Si);
    finestra.premi(daReport ? u"mnuGeneraPDFdaRPT"_s : u"cmdStampa0"_s);

    const QStringList detti = ufficio.dialogo.detti();
    QCOMPARE(detti.filter(u"Operazione interrotta."_s).size(), protocollati.isEmpty() ? 1 : 2);
    QCOMPARE(pdfRimasti(), QStringList());
    QCOMPARE(colonnaDi(ufficio.db, destinatari), protocollati);
    // Stopping the registration does not hold back what was already registered: the sending window
    // opens once, with two rows for the two entries, and VERDI LUCA is named as not sent.
    QCOMPARE(ufficio.invio.aperture(), protocollati.isEmpty() ? 0 : 1);
    if (protocollati.isEmpty())
        return;
    QCOMPARE(ufficio.coda(u"ds_dest"_s).size(), protocollati.size());
    QVERIFY(detti.last().endsWith(u"non vengono inviati:\nVerifica dei dati [VERDI LUCA]"));
    QVERIFY(riepilogo.ricevuto().testo.startsWith(u"Protocollazione interrotta. Documenti non protocollati: 1."));
    QVERIFY(riepilogo.ricevuto().testo.endsWith(u"n. 0000002"));
    // Entry 2 must hold the second letter, ROSSI's, which shows that the stop and the new attempt
    // did not shift letters against numbers.
    const cDocumento ultimo(ufficio.sessione, {2026, 0, 2, u"OUT"_s});
    QVERIFY(testoDelPdf(ultimo.allegati().front().FullPathName).contains(u"ROSSI"_s));
}

// While the first entry is open, the key of the second letter's recipient passes to another.
void TestUscite::chiNonCePiuNonFermaGliAltri()
{
    UfficioLettere ufficio;
    const Controfigura riepilogo(u"frmTextBox");
    DocumentiInUscita documenti = lettere(ufficio, {u"ROSSI"_s, u"VERDI"_s, u"NERI"_s});
    Pilota utente;
    utente.quandoSiApre(u"frmProtRegistrazione", [&](Pilota &voce) {
        completaLaVoce(ufficio, voce);
        // The document still carries key 2 with the surname VERDI, but key 2 now belongs to
        // BIANCHI. The letter must be refused rather than registered to the new holder, and NERI
        // after it must still get an entry, hence A1 A3.
        ufficio.db.esegui(u"UPDATE ragioniere SET ds_cognome = 'BIANCHI' WHERE ds_cognome = 'VERDI'"_s);
        ufficio.dialogo.rispondi(Risposta::Si);
        ufficio.dialogo.rispondi(Risposta::No);
    });
    utente.agisci(u"protocolla", [&] { ProtocollazioneAutomatica(ufficio.sessione, documenti, nullptr); });
    QCOMPARE(colonnaDi(ufficio.db, destinatari).join(u' '), u"A1 A3"_s);
    QCOMPARE(ufficio.dialogo.detti().filter(u"Lettera VERDI.txt non è in archivio"_s).size(), 2);
}

// caso is either a word that picks a set-up in the test or, for Z and P, the type letter itself,
// which the test writes into the recipient.
void TestUscite::rifiuti_data()
{
    QTest::addColumn<QString>("caso");
    QTest::addColumn<QString>("detto");
    QTest::newRow("no documents") << u"vuoto"_s << u"nessun allegato da protocollare"_s;
    QTest::newRow("view only") << u"diritti"_s << u"inserimento del protocollo non autorizzato"_s;
    QTest::newRow("no recipient") << u"nessuno"_s << u"nessuna anagrafica configurata"_s;
    QTest::newRow("unknown kind") << u"Z"_s << u"tipo di anagrafica non previsto: Z"_s;
    QTest::newRow("no such trainee") << u"P"_s << u"non è in archivio"_s;
}

// Where a recipient is spoiled it is that of the last letter, while the first stays good, so one
// bad document is enough for the call to return false. With P the key exists, but as a member's,
// and must not be accepted for a trainee.
void TestUscite::rifiuti()
{
    QFETCH(QString, caso);
    QFETCH(QString, detto);
    UfficioLettere ufficio;
    DocumentiInUscita documenti = lettere(ufficio, {u"ROSSI"_s, u"VERDI"_s});
    if (caso == u"vuoto")
        documenti.clear();
    else if (caso == u"diritti")
        ufficio.sessione.utente = {.codice = u"OSPITE"_s, .livello = u"3"_s, .diritti = {{Area::Protocollo, Aprire}}};
    else if (caso == u"nessuno")
        documenti.back().destinatari.clear();
    else
        documenti.back().destinatari.front().chi.tipo = caso;
    QVERIFY(!ProtocollazioneAutomatica(ufficio.sessione, documenti, nullptr));
    QCOMPARE(ufficio.dialogo.detti().filter(detto).size(), 1);
}

// VERDI loses its file, so it is neither printed nor queued. TUTTI keeps the file but has no real
// recipient, so it is printed and not queued. Only the first letter goes through both.
void TestUscite::stampaEInvioSenzaChiNonHaIlFile()
{
    UfficioLettere ufficio;
    DocumentiInUscita documenti = lettere(ufficio, {u"D'AMICO; ls"_s, u"VERDI"_s, u"TUTTI"_s});
    QFile::remove(documenti[1].FileDocumento);
    documenti[2].destinatari = {{}};
    const QString copione = ufficio.cartella.filePath(u"stampa pdf.sh"_s);
    // Writes each argument followed by a bar, so the log shows where one ends. The spaces in the
    // file names, and the quote and semicolon in the first, must arrive inside a single argument:
    // two letters give /p|file|/p|file| and nothing more.
    scriviFile(copione, "printf '%s|' \"$@\" >> \"$0.log\"");
    Stampe::inoltraDocumenti(ufficio.sessione, documenti, {false, u"sh \"%1\" /p %%PathName%%"_s.arg(copione), u"T"_s},
                             nullptr);
    QCOMPARE(QString::fromUtf8(leggiFile(copione + u".log"_s)),
             u"/p|%1|/p|%2|"_s.arg(documenti[0].FileDocumento, documenti[2].FileDocumento));
    QCOMPARE(ufficio.coda(u"ds_dest || TIPO"_s), QStringList{u"D'AMICO; lsT"_s});
    QCOMPARE(ufficio.dialogo.detti().filter(u"Lettera [VERDI]"_s).size(), 2);

    // Unlike the command used above, this one has no %PathName% to put the file in, and must be
    // refused with a message.
    Stampe::StampaAutomaticaPdf(ufficio.sessione, documenti, false, u"lp"_s);
    QVERIFY(ufficio.dialogo.detti().value(0).contains(u"non è stato inserito correttamente"_s));
    documenti.front().TipoSpedizione = u"E"_s;
    Stampe::PreparaInvioDocumenti(ufficio.sessione, documenti, true, nullptr); // none of them has an entry
    QCOMPARE(ufficio.invio.aperture(), 1);
}

// tail -f does not end by itself, so the print finishes only because the user stops it. One
// message must come for the whole print, not one for each letter, and both letters must still be
// queued.
void TestUscite::laStampaFermaNonTrattieneLInvio()
{
    UfficioLettere ufficio;
    // The run has no total only while it waits for the command.
    LavoroLungo::mostraCon([](const QString &, int totale) { return [totale](int) { return totale > 0; }; }, {});
    Stampe::inoltraDocumenti(ufficio.sessione, lettere(ufficio, {u"ROSSI"_s, u"VERDI"_s}),
                             {false, u"tail -f %%PathName%%"_s, u"E"_s}, nullptr);
    QCOMPARE(ufficio.dialogo.detti(), QStringList{u"Stampa interrotta."_s});
    QCOMPARE(ufficio.coda(u"ds_dest"_s).size(), 2);
}

// The right is checked before any PDF is prepared. The user may only open the register, and the
// single expected message would be joined or replaced by that of a stopped work if one had
// started.
void TestUscite::senzaDirittoNonSiPreparaNulla()
{
    UfficioLettere ufficio;
    ufficio.sessione.utente = {.codice = u"OSPITE"_s, .livello = u"3"_s, .diritti = {{Area::Protocollo, Aprire}}};
    Pilota finestra(ufficio.sessione, u"frmStampeMultiple", ufficio.elenco({u"ROSSI MARIO"_s}));
    finestra.premi(u"cmdSeleziona1");
    finestra.spunta(u"chkProtocollo");
    const UtenteImpaziente impaziente; // any work would end with his stop
    finestra.premi(u"cmdStampa0");
    QCOMPARE(ufficio.dialogo.detti(), QStringList{u"Attenzione, inserimento del protocollo non autorizzato!"_s});
}

// The file name loses the apostrophe and the accent, DAMICONICOLO, while the queue and the text of
// the letter keep D'AMICO. Ticking both chkEmail and chkPEC gives the kind T, where chkPEC alone
// gave C in the first test.
void TestUscite::letteraSingola()
{
    UfficioLettere ufficio;
    ufficio.modello(u"LA_Avviso"_s, u"{CognomeProf}"_s);
    const int membro = ufficio.iscritto(u"D'AMICO"_s, u"NICOLÒ"_s);
    Pilota finestra(ufficio.sessione, u"frmStampaLettere", {.operazione = u"A"_s, .cdMatr = membro, .nrAlbo = 1});
    for (const char16_t *spunta : {u"chkProtocollo", u"chkVekMailFax", u"chkEmail", u"chkPEC"})
        finestra.spunta(spunta);
    finestra.quandoSiApre(u"frmProtRegistrazione", [&](Pilota &voce) { completaLaVoce(ufficio, voce); });
    finestra.premi(u"cmdStampa");
    QCOMPARE(allegatiDi(ufficio, 1), u"LA_Avviso.docDAMICONICOLO.pdf"_s);
    QCOMPARE(ufficio.coda(u"ds_dest || TIPO"_s), QStringList{u"D'AMICO NICOLÒT"_s});
    QVERIFY(testoDelPdf(ufficio.coda(u"FilesAuto"_s).front().trimmed()).contains(u"D'AMICO"_s));
    // A letter that is registered and sent is not opened for the user as well.
    QCOMPARE(ufficio.dialogo.documenti(), QStringList());
}

// Dropping a table leaves part of the letter's data unreadable. The letter is then shown once with
// a warning, and although registration and sending are ticked it must not go out. Each table needs
// its own office, since the previous database stays damaged.
void TestUscite::letteraIncompletaSoloMostrata()
{
    for (const QString &tabella : {u"tb_tesserini"_s, u"quote_dovute"_s}) {
        UfficioLettere ufficio;
        const int membro = ufficio.iscritto(u"ROSSI"_s, u"MARIO"_s);
        Pilota finestra(ufficio.sessione, u"frmStampaLettere", {.operazione = u"A"_s, .cdMatr = membro, .nrAlbo = 1});
        ufficio.db.esegui(u"DROP TABLE "_s + tabella);
        for (const char16_t *spunta : {u"chkProtocollo", u"chkVekMailFax", u"chkPEC"})
            finestra.spunta(spunta);
        finestra.premi(u"cmdStampa");
        QVERIFY(ufficio.dialogo.detti().last().contains(u"incompleta"_s));
        QCOMPARE(ufficio.dialogo.documenti().size(), 1);
        QCOMPARE(ufficio.invio.aperture(), 0);
    }
}

void TestUscite::pdfDaReport()
{
    UfficioLettere ufficio;
    scriviFile(ufficio.sessione.cartelle.stampe() + u"DUV_C_Rotto.rpt"_s, "non è un report");
    Controfigura report(u"frmStampeUtenteElenco",
                        Passaggio{.dati = ReportUtente{u"DUV_C_Dati.rpt"_s}, .confermato = true});
    Pilota finestra(ufficio.sessione, u"frmStampeMultiple", ufficio.elenco({u"BIANCHI ANNA"_s, u"ROSSI MARIO"_s}));
    finestra.spunta(u"chkVekMailFax");
    finestra.spunta(u"chkEmail");
    finestra.premi(u"mnuGeneraPDFdaRPT");
    QCOMPARE(ufficio.dialogo.detti(), QStringList{u"Nessuna anagrafica selezionata!"_s});

    finestra.premi(u"cmdSeleziona1");
    ufficio.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"mnuGeneraPDFdaRPT");
    QCOMPARE(report.ricevuto().operazione, u"DUV_C"_s);
    const QStringList file = ufficio.coda(u"FilesAuto"_s);
    QCOMPARE(file.size(), 2);
    QVERIFY(testoDelPdf(file[0].trimmed()).contains(u"BIANCHI"_s)
            && testoDelPdf(file[1].trimmed()).contains(u"ROSSI"_s));

    report.esito->dati = ReportUtente{u"DUV_C_Rotto.rpt"_s};
    // The first Si confirms the command, as in the run before. The second goes on after BIANCHI's
    // failure and the No stops at ROSSI's, which is why the last question names MARIO ROSSI. The
    // count of 1 below comes from the earlier run.
    for (const Risposta risposta : {Risposta::Si, Risposta::Si, Risposta::No})
        ufficio.dialogo.rispondi(risposta);
    finestra.premi(u"mnuGeneraPDFdaRPT");
    QVERIFY(ufficio.dialogo.detti().last().endsWith(u"[MARIO ROSSI]. Continuo?"));
    QCOMPARE(ufficio.invio.aperture(), 1);
}

void TestUscite::pdfDaFoglio()
{
    UfficioLettere ufficio;
    ufficio.sessione.assistenza = true;
    ufficio.modello(u"Libero"_s, u"Cognome Nr_Sezione Importo"_s);
    const QString dati = ufficio.cartella.filePath(u"dati.xlsx"_s);
    ScrittoreFogli fogli(dati);
    fogli.foglio(u"Foglio1"_s, {{u"Nome"_s}, {u"Cognome"_s}, {u"Nr Sezione"_s, Formato::Numero}, {u"Importo"_s}});
    fogli.riga({u"Mario"_s, u"Rossi"_s, 7, u"120,00"_s});
    fogli.concludi();
    Pilota finestra(ufficio.sessione, u"frmStampeMultiple", ufficio.elenco({u"ROSSI MARIO"_s}));
    finestra.spunta(u"chkVekMailFax");
    finestra.spunta(u"chkEmail");
    finestra.premi(u"mnuGeneraPdfCustom");
    finestra.scrivi(u"txtDOC", QString(ufficio.sessione.cartelle.stampe() + u"Libero.docx"_s));
    // The file must exist, otherwise it would be refused as missing, like manca.xls, before its
    // extension is looked at.
    scriviFile(dati + u".csv"_s, "Nome");
    for (const QString &file : {u"manca.xls"_s, QString(dati + u".csv"_s), dati}) {
        finestra.scrivi(u"txtXLS", file);
        finestra.premi(u"mnuGeneraPdfCustom");
    }
    QCOMPARE(ufficio.dialogo.detti(), QStringList({u"Attenzione, file non presenti!"_s, u"Estensione non prevista!"_s,
                                                   u"Nominativo non trovato! Mario Rossi"_s}));

    // The list already has a ROSSI MARIO, yet the row was not matched by name alone. It carries
    // section 7, and finds its person once a member with that section exists.
    const int membro = ufficio.iscritto(u"ROSSI"_s, u"MARIO"_s, {{u"nr_sezione"_s, 7}});
    for (int volta = 0; volta < 2; ++volta) { // the first one still lies there
        finestra.premi(u"mnuGeneraPdfCustom");
        QCOMPARE(ufficio.coda(u"id_dest"_s).last(), QString::number(membro));
    }
    // Both runs give the same file name and neither PDF replaces the other, so they have to lie in
    // different folders.
    QCOMPARE(pdfRimasti().size(), 2);
    for (const QString &lettera : pdfRimasti()) {
        QCOMPARE(QFileInfo(lettera).fileName(), u"SollecitoROSSIMARIO.pdf"_s);
        QVERIFY(testoDelPdf(lettera).contains(u"Rossi;7;120,00"_s));
    }
}

// The key in the sheet chooses between two members of the same name, but is not enough by itself:
// surname and enrolment number must agree with it. A wrong surname or an empty number ends in a
// Rifiuto and not in a letter to the wrong person.
void TestUscite::pdfDalFoglioDeiMorosi()
{
    UfficioLettere ufficio;
    ufficio.modello(u"Libero"_s, u"NrIscrizione"_s);
    ufficio.iscritto(u"ROSSI"_s, u"MARIO"_s);
    const int omonimo = ufficio.iscritto(u"ROSSI"_s, u"MARIO"_s);
    const auto unisci = [&](const QString &cognome, const QString &numero) {
        const QString dati = ufficio.cartella.filePath(u"morosi.xlsx"_s);
        ScrittoreFogli fogli(dati);
        fogli.foglio(u"Elenco"_s, {{u"cd_matr"_s, Formato::Numero}, {u"Cognome"_s}, {u"Nome"_s}, {u"NrIscrizione"_s}});
        fogli.riga({omonimo, cognome, u"MARIO"_s, numero});
        fogli.concludi();
        return StampeMultiple::pdfDaFoglio(ufficio.sessione, ufficio.sessione.cartelle.stampe() + u"Libero.docx"_s,
                                           dati);
    };
    QCOMPARE(unisci(u"ROSSI"_s, u"102"_s).front().destinatari.front().chi.id, omonimo);
    QVERIFY_THROWS_EXCEPTION(Rifiuto, unisci(u"VERDI"_s, u"102"_s)); // the key has passed to another
    QVERIFY_THROWS_EXCEPTION(Rifiuto, unisci(u"ROSSI"_s, {})); // a trainee with a member's name and key
}

// Messages saved in a folder are registered under the correspondent whose key is in the file name:
// 15 gives MAIL_Avviso_00015_20260316103.eml and the entry C15. The command is tried first without
// the folder, then with it, then again when all is done.
void TestUscite::messaggiDiUnaCartella()
{
    UfficioLettere ufficio;
    const Controfigura riepilogo(u"frmTextBox");
    const QString cartella = ufficio.sessione.cartelle.scan() + u"DaProtocollare/"_s;
    Pilota registro(ufficio.sessione, u"frmProtRegistrazione", {.operazione = u"OUT"_s});
    const auto premi = [&registro] {
        registro.agisci(u"Alt+J", [&] { registro.trova<QAction>(u"cmdProtocollazioneAutomatica")->trigger(); });
    };
    premi();
    QVERIFY(ufficio.dialogo.detti().last().startsWith(u"Cartella protocollo inesistente!"));
    creaCartella(cartella);
    const QString lettera = cartella + u"MAIL_Avviso_000%1_20260316%2.eml"_s;
    for (const int chiave : {15, 16, 17}) {
        ufficio.db.inserisci(u"prot_corrispondenti"_s, {{u"id"_s, chiave}, {u"denominazione"_s, u"COMUNE"_s}});
        // The three messages share one Message-ID but go to different correspondents, so that
        // identifier alone must not make them doubles. The copy made below has both the same
        // content and the same key, and must not get an entry of its own.
        scriviFile(lettera.arg(chiave).arg(103), "Message-ID: <uguale@per.tutti>\r\nSubject: avviso\r\n\r\n");
    }
    QFile::copy(lettera.arg(16).arg(103), lettera.arg(16).arg(104)); // saved twice
    ufficio.dialogo.rispondi(Risposta::Si);
    registro.quandoSiApre(u"frmProtRegistrazione", [&](Pilota &voce) { completaLaVoce(ufficio, voce); });
    premi();
    QCOMPARE(colonnaDi(ufficio.db, destinatari), QStringList({u"C15"_s, u"C16"_s, u"C17"_s}));
    QVERIFY(riepilogo.ricevuto().testo.startsWith(u"Avviso [COMUNE"));
    premi();
    // Counts the three files already registered and the second copy of number 16: 3 + 1 = 4.
    QCOMPARE(ufficio.dialogo.detti().last(), u"Nessun file da protocollare!\nGià protocollati o doppi: 4");
}

// The class has Q_OBJECT inside a .cpp file, so the code that moc generates for it must be
// included here, after the full declaration; without it the test does not link.
PROVA(TestUscite)
#include "test_outputs.moc"
