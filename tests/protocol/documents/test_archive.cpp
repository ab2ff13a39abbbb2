/*
 * Checks how documents are filed in the archive folder, shown, changed and deleted through
 * frmDocumenti. Ufficio adds a member, the path of the archive and helpers that queue a file for
 * the next dialog before the button that asks for it. The slots compare three things that have to
 * agree: the rows of documenti, the files on the disk and what the window lists. What the window
 * shows depends on the RichiestaDocumenti it is opened with.
 */
#include "core/setting_names.h"
#include "platform/values/files.h"
#include "protocol/service/file_assignment.h"
#include "protocol/service/requests.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/stand_in.h"
#include "support/test_entries.h"
#include "support/test_main.h"

namespace {

struct Ufficio : RegistroProva
{
    // The apostrophe in the surname goes through the queries and the window title, where careless
    // quoting would break it.
    const int membro = iscritto(u"D'AMICO"_s, u"ANNA"_s);
    // Ends with a slash, so that file names are simply appended. The folder is not created here:
    // filing has to work without it.
    const QString archivio = sessione.cartelle.padre() + u"Documenti/"_s;

    Passaggio suo(const RichiestaDocumenti &richiesta = {.modifica = true}) const
    {
        return {.classe = u"C"_s, .cdMatr = membro, .dati = richiesta};
    }
    // The next file dialog chooses it.
    void scegliFile(const QString &nome, const QByteArray &contenuto = "testo")
    {
        // The folder has a dot in its name on purpose. For a file without an extension, such as
        // "lettera", a search for the last dot in the whole path would take ".old/lettera" for the
        // extension.
        const QString percorso = sessione.cartelle.padre() + u"doc.old/"_s + nome;
        creaCartella(QFileInfo(percorso).path());
        scriviFile(percorso, contenuto);
        dialogo.scrivi(percorso);
    }
    // Files one document from start to end. The file is queued last because the dialog opens on
    // cmdConferma.
    void archivia(Pilota &finestra, const QString &nome)
    {
        finestra.premi(u"cmdNuovo");
        finestra.scrivi(u"ds_documento", nome);
        scegliFile(nome);
        finestra.premi(u"cmdConferma");
    }
    // Hidden entries and folders are listed as well, so a forgotten temporary file would show up.
    // A folder that does not exist gives an empty list.
    QStringList file() const
    {
        return QDir(archivio).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
    }
};

} // namespace

class TestArchive : public QObject
{
    Q_OBJECT

private slots:
    void aMemberGetsAFileAndAScan()
    {
        Ufficio ufficio;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloScanner, 1);
        creaCartella(ufficio.archivio);
        scriviFile(ufficio.archivio + u"0000000001.pdf"_s, "di un altro"); // whom a restored register has lost
        Pilota scheda(ufficio.sessione, u"frm01", {.cdMatr = ufficio.membro});
        // The handler is set before cmdDocumenti is pressed, because it runs while that press is
        // still waiting for the window to close.
        scheda.quandoSiApre(u"frmDocumenti", [&](Pilota &documenti) {
            QCOMPARE(documenti.finestra()->windowTitle(), u"Gestione Documenti - D'AMICO ANNA (Ravi)"_s);
            ufficio.archivia(documenti, u"lettera.pdf"_s);
            documenti.premi(u"cmdApri");
            documenti.premi(u"cmdNuovo");
            documenti.scrivi(u"ds_documento", u"Fascicolo di carta");
            ufficio.dialogo.rispondi(Risposta::Si);
            documenti.premi(u"cmdScansiona");
            QCOMPARE(documenti.colonna(u"elenco", u"ds_proc"), QStringList(2, u"Scheda Anagrafica"_s));
        });
        scheda.premi(u"cmdDocumenti");
        // The card counts its documents again after the window has closed: one filed and one
        // scanned.
        QVERIFY(scheda.testo(u"cmdDocumenti").contains(u"(2)"));
        QCOMPARE(ufficio.file(), QStringList({u"0000000001.pdf"_s, u"0000000002.pdf"_s}));
        QCOMPARE(ufficio.dialogo.documenti(), QStringList{ufficio.archivio + u"0000000001.pdf"_s});
        QCOMPARE(leggiFile(ufficio.archivio + u"0000000001.pdf"_s), "testo");
        // The first document is due the name 0000000001.pdf, which a stray file already has. That
        // file is neither overwritten nor lost: it moves to a Documento_ folder of its own under
        // SenzaProtocollo.
        const QDir messi(ufficio.sessione.cartelle.scan() + u"SenzaProtocollo"_s);
        const QString suo = messi.filePath(messi.entryList({u"Documento_*"_s}).value(0));
        QCOMPARE(leggiFile(suo + u"/0000000001.pdf"_s), "di un altro");
        // With DocumentiModifica left off, the archived file loses the owner's right to write; the
        // next slot turns the setting on and finds the right kept.
        QVERIFY(!(QFile::permissions(ufficio.archivio + u"0000000001.pdf"_s) & QFile::WriteOwner));
        QCOMPARE(testoDelPdf(leggiFile(ufficio.archivio + u"0000000002.pdf"_s)).count(u'\f'), 10);
    }

    // Goes through the ways filing can fail, one after another in the same window, and expects
    // neither a row nor a file until the last attempt.
    void nothingIsFiledByHalves()
    {
        Ufficio ufficio;
        Pilota documenti(ufficio.sessione, u"frmDocumenti", ufficio.suo());
        documenti.premi(u"cmdNuovo");
        QVERIFY(!documenti.visibile(u"cmdScansiona"));
        documenti.premi(u"cmdConferma");
        documenti.scrivi(u"ds_documento", u"Lettera");
        // February has no 31st, so the date counts as missing, the same as an empty one.
        documenti.scrivi(u"dt_documento", u"31/02/2026");
        documenti.premi(u"cmdConferma");
        QCOMPARE(ufficio.dialogo.detti(),
                 QStringList({u"Manca la descrizione del documento!"_s, u"Manca la data del documento!"_s}));
        documenti.scrivi(u"dt_documento", u"28/02/2026");
        // An empty answer is a dialog given up, the other a file that does not exist. Both leave
        // the window in editing, ready for the next press.
        for (const QString &scelto : {QString(), u"/non/esiste.pdf"_s}) {
            ufficio.dialogo.scrivi(scelto);
            documenti.premi(u"cmdConferma");
        }
        // Makes every UPDATE of documenti fail, so filing breaks off midway in the database. Both
        // the row and the copied file then have to be gone again.
        ufficio.db.esegui(
            u"CREATE TEMP TRIGGER guasto BEFORE UPDATE ON documenti BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
        ufficio.scegliFile(u"lettera"_s);
        documenti.premi(u"cmdConferma");
        QVERIFY(ufficio.file().isEmpty() && !ufficio.db.esiste(u"SELECT 1 FROM documenti"_s));

        ufficio.db.esegui(u"DROP TRIGGER guasto"_s);
        ufficio.impostazioni.imposta(Impostazioni::DocumentiModifica, true);
        ufficio.scegliFile(u"lettera"_s);
        ufficio.dialogo.rispondi(Risposta::Si);
        documenti.premi(u"cmdConferma");
        // The number is still 1: the failed attempts have used none up.
        QCOMPARE(ufficio.file(), QStringList{u"0000000001"_s});
        QVERIFY(QFile::permissions(ufficio.archivio + u"0000000001"_s) & QFile::WriteOwner);
    }

    void aDocumentIsChangedFiledAndDeleted()
    {
        Ufficio ufficio;
        ufficio.db.esegui(u"INSERT INTO fascicoli (id_fascicolo, ds_fascicolo) VALUES (7, 'Iscrizioni')"_s);
        // Stands in for the file tree and returns file 7 as if the user had chosen and confirmed
        // it.
        const Controfigura albero(u"frmFascicoli",
                                  Passaggio{.dati = Protocollo::SceltaFascicolo{7}, .confermato = true});
        Pilota documenti(ufficio.sessione, u"frmDocumenti", ufficio.suo());
        ufficio.archivia(documenti, u"a.txt"_s);
        ufficio.archivia(documenti, u"b.txt"_s);
        const auto fascicoli = [&] {
            // In SQL a NULL on either side makes the joined text NULL, so a document without a
            // file comes out empty. "|7 2026-03-16" means that a.txt has none and b.txt, filed
            // last and still current, has been put in file 7.
            return colonnaDi(ufficio.db, u"SELECT id_fascicolo || ' ' || dt_aggiornamento FROM documenti"_s).join(u'|');
        };
        documenti.premi(u"cmdModifica");
        documenti.premi(u"cmdRicercaFascicolo");
        documenti.premi(u"cmdConferma");
        QCOMPARE(fascicoli(), u"|7 2026-03-16"_s);
        documenti.vaiA(u"lstFascicolo", 0);
        // Outside editing the key must do nothing. No answer is queued for it; the real removal
        // further down gets its Yes first.
        documenti.tasto(Qt::Key_Delete); // only while it is edited
        documenti.premi(u"cmdModifica");
        documenti.vaiA(u"lstFascicolo", 0);
        ufficio.dialogo.rispondi(Risposta::Si);
        documenti.tasto(Qt::Key_Delete);
        documenti.premi(u"cmdConferma");
        QCOMPARE(fascicoli(), u"|"_s);

        eliminaFile(ufficio.archivio + u"0000000001.txt"_s);
        // The first round deletes b.txt and its file. The second asks about a.txt, whose file has
        // been removed from the disk above, and its row stays in the list. The messages are
        // emptied in each round, so the final check sees the second question.
        for (int volta = 0; volta < 2; ++volta) {
            ufficio.dialogo.detti();
            ufficio.dialogo.rispondi(Risposta::Si);
            documenti.premi(u"cmdElimina");
        }
        QCOMPARE(ufficio.dialogo.detti().first(), u"Confermi l'eliminazione del documento 'a.txt'?"_s);
        QCOMPARE(documenti.colonna(u"elenco", u"ds_documento"), QStringList{u"a.txt"_s});
        QCOMPARE(ufficio.file(), QStringList());
    }

    void eachOpenerSeesHisOwn()
    {
        Ufficio ufficio;
        // The rows differ in class, archive and procedure, so that each opening below picks out
        // its own. Procedure number 5 occurs under both PD and DE and must not mix them up.
        ufficio.db.esegui(
            u"INSERT INTO documenti (id_documento, cd_matr, cd_classe, cd_proc, id_proc, ds_documento, dt_documento) "
            "VALUES (1, ?1, 'C', 'SC', NULL, 'sua', '2026-01-01'), (2, ?1, 'P', 'SC', NULL, 'praticante', "
            "'2026-01-01'), "
            "(3, ?1, 'C', 'PD', 5, 'quinto', '2026-01-02'), (4, ?1, 'C', 'PD', 6, 'sesto', '2026-01-01'), "
            "(5, 0, 'X', 'DE', 5, 'delibera', '2026-01-01')"_s,
            ufficio.membro);
        // Returns the descriptions in the order of the window, with an asterisk when the documents
        // can also be deleted.
        const auto visti = [&](const Passaggio &apertura) {
            Pilota documenti(ufficio.sessione, u"frmDocumenti", apertura);
            return documenti.colonna(u"elenco", u"ds_documento").join(u' ')
                   + (documenti.visibile(u"cmdElimina") ? u"*"_s : QString());
        };
        QCOMPARE(visti(ufficio.suo()), u"sua*"_s);
        // Without the right to view nothing is listed and deletion is not offered, even though
        // modifica is true.
        QCOMPARE(visti(ufficio.suo({.visualizza = false, .modifica = true})), QString());
        // Without a procedure number all of the member's PD documents appear by date, so 'sesto'
        // of 1 January comes before 'quinto' of 2 January.
        QCOMPARE(visti(ufficio.suo({.archivio = u"PD"_s})), u"sesto quinto"_s);
        QCOMPARE(visti({.dati = RichiestaDocumenti{.archivio = u"DE"_s, .idProcedura = 5}}), u"delibera"_s);
        // A document asked for by its number is found without class or member in the opening.
        QCOMPARE(visti({.dati = RichiestaDocumenti{.idDocumento = 2}}), u"praticante"_s);

        Pilota documenti(ufficio.sessione, u"frmDocumenti",
                         ufficio.suo({.archivio = u"PD"_s, .modifica = true, .idProcedura = 5, .curriculum = true}));
        documenti.premi(u"cmdNuovo");
        // For a curriculum the description is fixed by the window and cannot be typed; it becomes
        // "Curriculum Vitae". The new document joins procedure 5, beside 'quinto'.
        QVERIFY(!documenti.attivo(u"ds_documento"));
        ufficio.scegliFile(u"cv.txt"_s);
        documenti.premi(u"cmdConferma");
        QCOMPARE(documenti.colonna(u"elenco", u"ds_documento"), QStringList({u"quinto"_s, u"Curriculum Vitae"_s}));
    }
};

PROVA(TestArchive)
#include "test_archive.moc"
