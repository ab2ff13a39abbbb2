/*
 * Feeds mail messages, invoices and text descriptors into the registration window, and checks what
 * reaches the entry, its attachments and the file or mailbox they came from. Some tests drive the
 * window through Pilota; others call AcquisisciMessaggio or AcquisisciFile directly and look at
 * the Voce they return. The dialog is scripted: answers and copied files are queued before the
 * action that needs them, and what the user was told is read back afterwards. Each test builds its
 * own Ufficio, where the first number given to a new incoming entry is 42.
 */
#include "mail_samples.h"
#include "office.h"
#include "platform/values/files.h"
#include "protocol/entries/intake/file_channel.h"
#include "protocol/entries/intake/intake.h"
#include "protocol/service/attachments.h"
#include "support/imap_server.h"
#include "support/signed_content.h"
#include "support/test_main.h"

#include <QLocalSocket>

#include <sys/wait.h>
#include <unistd.h>

using namespace Protocollo;

class TestIntake : public QObject
{
    Q_OBJECT

    QString file(const QString &nome, const QByteArray &contenuto)
    {
        // A second call with the same name writes to the same path, which invoicesOfEveryShape
        // relies on when it reuses IT1_1.xml for one content after another.
        scriviFile(m_cartella->filePath(nome), contenuto);
        return m_cartella->filePath(nome);
    }
    // Optional, so that init can destroy the old folder, with the files left in it, and build a
    // new one in the same place.
    std::optional<QTemporaryDir> m_cartella;

private slots:
    // Qt Test calls this before each test function, so no test sees the files of the one before.
    void init() { m_cartella.emplace(); }

    void aCertifiedMessageComesFromTheMailbox()
    {
        Ufficio ufficio;
        ServerImap server;
        const QByteArray busta = certificata();
        server.consegna(busta, ufficio.dialogo.adesso());
        SalvaCfgImap(ufficio.sessione, 2, server.account());
        ufficio.sessione.assistenza = true;
        // QSettings outlives the process. The key ends with the account number 2 and the register
        // IN used here, and a folder left by an earlier run would keep the request to choose one
        // from appearing.
        QSettings().remove(u"DU/CartellaImap2IN"_s);
        const auto finestra = ufficio.apri(u"IN"_s);
        finestra->premi(u"lblIMAP");
        QCOMPARE(ufficio.detto(), u"Selezionare la cartella del provider!");
        finestra->scegli(u"cmbCartelle", u"INBOX");
        finestra->apriRiga(u"lstvElencoEmail", 0);
        QCOMPARE(finestra->testo(u"sf_txtNote"), u"Richiesta di certificato");
        QCOMPARE(finestra->testo(u"so_mskDataRicevSped"), u"13/03/2026");
        QCOMPARE(finestra->testo(u"sf_cmbSped"), u"PEC");
        QVERIFY(finestra->voci(u"grdMittDest").value(0).startsWith(u"ROSSI ANNA"));
        finestra->premi(u"cmdContenuti");
        QCOMPARE(ufficio.conferma(*finestra), u"Inserito protocollo 0000042");
        // Right after the save the row shows the bare number, 42; once cmdCaricaEmail has run, the
        // same cell shows the padded number with its year, 0000042/2026.
        QCOMPARE(finestra->cella(u"lstvElencoEmail", 0, u"Protocollo"), u"42");
        finestra->premi(u"cmdCaricaEmail");
        QCOMPARE(finestra->cella(u"lstvElencoEmail", 0, u"Protocollo"), u"0000042/2026");
        // The stored attachment must equal the delivered envelope byte for byte; a message parsed
        // and written out again would not pass.
        QCOMPARE(leggiFile(cDocumento(ufficio.sessione, {2026, 0, 42, u"IN"_s}).allegato(u"Email1.eml"_s).FullPathName),
                 busta);
        // Listing, opening and registering the message must leave the server's count of read
        // messages at zero.
        QCOMPARE(server.letti(), 0);
        // The log has to show the SINCE criterion of the IMAP search, while the account's password
        // must not appear in it.
        const QByteArray diario = leggiFile(ufficio.sessione.cartelle.padre() + u"ChilkatLog.txt"_s);
        QVERIFY(diario.contains("SINCE") && !diario.contains(server.accesso().password.toUtf8()));

        // The No is queued first because the question comes up while the row is being opened.
        // After it the window stays on the list tab and the message isn't loaded into an entry.
        ufficio.dialogo.rispondi(Risposta::No);
        finestra->apriRiga(u"lstvElencoEmail", 0);
        QCOMPARE(ufficio.detto(), u"L'email è già presente nel protocollo 0000042/2026; vuoi continuare?");
        QCOMPARE(finestra->testo(u"TabProt"), u"Tabella");
    }

    void aFileLeavesTheFolderOnceItIsRegistered()
    {
        Ufficio ufficio;
        const QByteArray busta = certificata();
        // The extension is in capitals on purpose: the file must still be recognised as a message,
        // and the copy kept at the end is named pec.eml in small letters.
        const QString messaggio = file(u"pec.EML"_s, busta);
        // Its content can't be converted, which is reported when the folder is read. It stays in
        // the folder and in the list to the end, as the proof that a file that wasn't registered
        // is left alone.
        const QString rotto = file(u"rotto.msg"_s, "non lo è");
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloPercorsoI, m_cartella->path());
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloEliminaFileDopoConferma, 1);
        const auto finestra = ufficio.apri(u"IN"_s);
        // Works the label from the keyboard, with focus and Return, where the other tests press
        // the command.
        finestra->trova(u"lblIncolla")->setFocus();
        finestra->tasto(Qt::Key_Return);
        QVERIFY(ufficio.detto().contains(u"conversione del file"));
        finestra->apriRiga(u"lstvElencoEmail", 0);
        // The handler has to be in place before cmdAllegati is pressed, as it acts on the window
        // which that press opens. Leaving with cmdOK1 gives an entry without the message, so the
        // file must stay although the setting asks for deletion after confirmation.
        finestra->quandoSiApre(u"frmAllegati", [&](Pilota &allegati) { ufficio.conferma(allegati, u"cmdOK1"_s); });
        finestra->premi(u"cmdAllegati");
        finestra->premi(u"cmdContenuti");
        ufficio.conferma(*finestra);
        QCOMPARE(finestra->cella(u"lstvElencoEmail", 0, u"Protocollo"), u"42");
        QVERIFY(QFile::exists(messaggio)); // the entry doesn't hold it

        ufficio.dialogo.rispondi(Risposta::Si); // it is registered already: he is asked once
        finestra->apriRiga(u"lstvElencoEmail", 0);
        finestra->premi(u"cmdContenuti");
        QCOMPARE(ufficio.conferma(*finestra), u"Inserito protocollo 0000043");
        // Entry 43 does hold the message, so this time the source file is deleted and its row goes
        // from the list, leaving rotto.msg alone.
        QCOMPARE(finestra->colonna(u"lstvElencoEmail", u"chiave"), QStringList{u"rotto.msg"_s});
        QVERIFY(!QFile::exists(messaggio) && QFile::exists(rotto));

        // Nobody else has it when the entry is deleted.
        Pilota elimina(ufficio.sessione, u"frmProtElimina");
        elimina.premi(u"cmdRicerca");
        QCOMPARE(ufficio.conferma(elimina, u"cmdElimina"_s), u"Protocollo eliminato!");
        // The source file is gone by now, so deleting entry 43 must set its copy aside, in a
        // folder whose name starts with year and number: 2026-43_.
        const QDir tenuti(ufficio.sessione.cartelle.scan() + u"SenzaProtocollo"_s);
        const QString suo = tenuti.entryList({u"2026-43_*"_s}, QDir::Dirs).value(0);
        QCOMPARE(leggiFile(tenuti.filePath(suo + u"/pec.eml"_s)), busta);
    }

    void aMessageReplacesTheFilesOfAnEntryWithItsSave()
    {
        Ufficio ufficio;
        ServerImap server;
        server.consegna(certificata(), ufficio.dialogo.adesso());
        SalvaCfgImap(ufficio.sessione, 1, server.account());
        registra(ufficio, {2026, 0, 42, u"IN"_s},
                 {{u"allegati"_s, true},
                  {u"note"_s, u"Domanda"_s},
                  {u"tipo_corrispondente"_s, u"C"_s},
                  {u"id_corrispondente"_s, 1}});
        // An entry's folder is named after its year and number, here 2026-42 for entry 42. The
        // file is written by hand to match the attachments flag set above.
        const QString vecchio = ufficio.sessione.cartelle.scan() + u"IN-OUT/2026/2026-42/domanda.pdf"_s;
        creaCartella(QFileInfo(vecchio).path());
        scriviFile(vecchio, "x");
        const auto finestra = ufficio.apri(u"IN"_s);
        finestra->apriRiga(u"grdCorrispondenti", 0);
        // Runs the whole import up to the point before the save and returns the names that the
        // window lists. Each handler is registered before the press that opens its window:
        // frmAllegati first, then frmEmail from inside it. It is used twice, once to be abandoned
        // and once to be saved.
        const auto importa = [&] {
            finestra->premi(u"cmdModifica");
            finestra->quandoSiApre(u"frmAllegati", [&](Pilota &allegati) {
                allegati.quandoSiApre(u"frmEmail", [&](Pilota &posta) {
                    ufficio.dialogo.rispondi(Risposta::Ok);
                    posta.premi(u"cmdOk0");
                });
                ufficio.dialogo.rispondi(Risposta::Ok);
                allegati.premi(u"cmdOK6");
            });
            finestra->premi(u"cmdAllegati");
            return finestra->voci(u"lstAllegati");
        };
        QCOMPARE(importa().value(1), u"postacert.eml");
        // Abandoning the change must leave both the old file and the flag in the database as they
        // were, so the import can't touch the entry's folder before the save.
        ufficio.conferma(*finestra, u"cmdAnnulla"_s);
        finestra->apriRiga(u"grdCorrispondenti", 0);
        QCOMPARE(finestra->voci(u"lstAllegati"), QStringList{u"domanda.pdf"_s});
        QCOMPARE(ufficio.leggi(u"SELECT allegati FROM prot_registrazione WHERE id_prot = 42"_s), QStringList{u"1"_s});

        // Kept to compare with the names that the document has after the save: what the window
        // promised is what must be stored, without domanda.pdf.
        const QStringList importati = importa();
        finestra->premi(u"cmdContenuti");
        finestra->scrivi(u"so_mskDataRicevSped", u"16/03/2026");
        QCOMPARE(ufficio.conferma(*finestra), u"Confermi le modifiche apportate?");
        QVERIFY(!QFile::exists(vecchio));
        QCOMPARE(cDocumento(ufficio.sessione, {2026, 0, 42, u"IN"_s}).nomi(), importati);
        // The removal of the old file is also written to the entry's change history, by name.
        QVERIFY(
            ufficio.leggi(u"SELECT modifica FROM prot_reg_mod"_s).value(0).contains(u"Rimosso allegato [domanda.pdf]"));
    }

    void twoDesksTakeTheSameMessageIn()
    {
        Ufficio ufficio;
        AltraPostazione altra(ufficio);
        const QString messaggio = file(u"pec.eml"_s, certificata());
        const auto sua = ufficio.apri(u"IN"_s);
        const auto dellAltra = apriRegistro(altra.sessione, u"IN"_s);
        // Both desks paste before either of them confirms, so neither finds a duplicate at that
        // point. The message is registered in between, and the second desk has to look again when
        // it saves.
        for (const auto &[finestra, dialogo] :
             {std::pair(sua.get(), &ufficio.dialogo), {dellAltra.get(), &altra.dialogo}}) {
            dialogo->copiaFile({messaggio});
            finestra->premi(u"mnuIncolla");
            finestra->premi(u"cmdContenuti");
        }
        QCOMPARE(ufficio.conferma(*sua), u"Inserito protocollo 0000042");
        // Two questions are answered in order: Si lets the save go on, and No goes to the warning
        // about the duplicate, which is the last thing said. The register must then still have the
        // single entry 42.
        altra.dialogo.rispondi(Risposta::Si);
        altra.dialogo.rispondi(Risposta::No);
        dellAltra->premi(u"cmdConferma");
        QCOMPARE(altra.dialogo.detti().last(),
                 u"Il documento è già presente nel protocollo 0000042/2026; vuoi continuare?");
        QCOMPARE(ufficio.leggi(u"SELECT id_prot FROM prot_registrazione WHERE tipo = 'IN'"_s), QStringList{u"42"_s});
    }

    void anOutgoingMessageGoesToAllItsRecipients()
    {
        Ufficio ufficio;
        const Voce voce =
            AcquisisciMessaggio(ufficio.sessione, Voce::diOggi(ufficio.sessione, u"OUT"_s), {}, certificata()).voce;
        // With more than one recipient the entry's correspondent is the marker listaManuale and
        // the people are in parti(). The comparison also fixes their order: correspondent 1, then
        // the member.
        QVERIFY(voce.corrispondente == listaManuale);
        QVERIFY(voce.parti() == QList<Corrispondente>({{u"C"_s, 1}, {u"A"_s, ufficio.rossi}}));
    }

    void aCertifiedAddressNeedNotLookLikeOne()
    {
        Ufficio ufficio;
        // Puts the given header in front of a message that is otherwise the same and returns the
        // reference which the entry gets. The two calls differ in X-Trasporto alone, so it is this
        // header that decides between PEC and Email, not the look of the sender's address.
        const auto mezzo = [&](const QByteArray &testa) {
            const Posta::Messaggio scritto{.mittente = {{}, u"sede@postacert.inps.gov.it"_s}};
            const Posta::Messaggio busta{.allegati = {{u"postacert.eml"_s, u"message/rfc822"_s, scritto.eml()}}};
            return AcquisisciMessaggio(ufficio.sessione, Voce::diOggi(ufficio.sessione, u"IN"_s), {},
                                       testa + busta.eml())
                .voce.Riferimento;
        };
        QCOMPARE(mezzo("X-Trasporto: posta-certificata\r\n"), u"PEC");
        QCOMPARE(mezzo("X-Trasporto: errore\r\n"), u"Email");
    }

    // It carries the office's own letter, which didn't come from anybody.
    void aReceiptIsNotTheLetterThatItIsAbout()
    {
        Ufficio ufficio;
        // The replacement is made on a copy of the sample. The note must then come from the
        // subject of the receipt, not from that of the letter inside, which is Richiesta di
        // certificato.
        const QByteArray ricevuta = "X-Ricevuta: avvenuta-consegna\r\n"
                                    + QByteArray(certificata()).replace("POSTA CERTIFICATA", "CONSEGNA: Certificato");
        const Voce voce =
            AcquisisciMessaggio(ufficio.sessione, Voce::diOggi(ufficio.sessione, u"IN"_s), {}, ricevuta).voce;
        QCOMPARE(voce.note, u"CONSEGNA: Certificato");
        QVERIFY(voce.corrispondente == Corrispondente());
    }

    void whatIsPastedIsNeverPassedOverInSilence()
    {
        Ufficio ufficio;
        const auto finestra = ufficio.apri(u"IN"_s);
        finestra->premi(u"mnuIncolla");
        QVERIFY(ufficio.detto().startsWith(u"Negli appunti non c'è un file"));
        for (const QString &estraneo : {u"foto.jpg"_s, u"appunti.txt"_s}) {
            ufficio.dialogo.copiaFile({file(estraneo, "x")});
            finestra->premi(u"mnuIncolla");
            QVERIFY(ufficio.detto().startsWith(u"Tipo di file non rinosciuto"));
        }

        const Posta::Messaggio ignoto{.mittente = {u"Anna Rossi"_s, u"Anna@Altrove.it"_s}};
        ufficio.dialogo.copiaFile({file(u"ignoto.eml"_s, ignoto.eml(Posta::Messaggio::Copia))});
        // Reading the messages also empties them, so the last check of this test sees just what
        // this paste has said.
        ufficio.dialogo.detti();
        finestra->premi(u"mnuIncolla");
        QCOMPARE(finestra->testo(u"sf_mskNumRif"), u"Email");
        QCOMPARE(finestra->voci(u"grdMittDest"), QStringList()); // nor is anybody asked who he is
        QCOMPARE(ufficio.dialogo.detti(), QStringList());
    }

    void aPastedInvoiceGetsItsReceipt()
    {
        Ufficio ufficio;
        // The default sample resolves to correspondent 1, as invoicesOfEveryShape shows. With this
        // other number the paste asks a question, answered Si, and opens the directory window,
        // where the handler below confirms the new correspondent.
        const QString percorso = file(u"IT01234567890_00007.xml"_s, fattura(corpo(), "09999999999"));
        const auto finestra = ufficio.apri(u"IN"_s);
        ufficio.dialogo.copiaFile({percorso});
        ufficio.dialogo.rispondi(Risposta::Si);
        finestra->quandoSiApre(u"frmProtCorrispondenti", [&](Pilota &rubrica) { ufficio.conferma(rubrica); });
        finestra->premi(u"mnuIncolla");
        QCOMPARE(finestra->testo(u"sf_txtNote").trimmed(), u"Fattura PA (fattura) nr. 7 del 05/03/2026");
        QCOMPARE(finestra->voci(u"lstContenuti"), QStringList{u"Fattura PA"_s});
        QCOMPARE(finestra->voci(u"grdMittDest").value(0).toUpper(), u"SOCIETÀ");
        QCOMPARE(ufficio.conferma(*finestra), u"Inserito protocollo 0000042");
        // The receipt lies beside the invoice, with .prot added to the full file name: number and
        // date, each closed by CRLF.
        QCOMPARE(leggiFile(percorso + u".prot"_s), "0000042\r\n16/03/2026\r\n");
        // The origin id is the file name without its extension, and it leads back to the number
        // and year of the entry.
        QCOMPARE(LeggiIdOrigine(ufficio.db, u"IT01234567890_00007"_s, u"IN"_s), u"0000042/2026");
    }

    void invoicesOfEveryShape()
    {
        Ufficio ufficio;
        // Works without a window: a refusal comes out as an exception, whose text rifiutoDi
        // returns for the checks below.
        const auto leggi = [&](const QByteArray &xml, const QString &nome = u"IT1_1.xml"_s) {
            return AcquisisciFile(ufficio.sessione, Voce::diOggi(ufficio.sessione, u"IN"_s), file(nome, xml));
        };
        // One file with two invoices. Number and date of the reference stay empty, as neither
        // invoice could speak for both, while the note has text for each.
        const Acquisizione lotto = leggi(fattura(corpo() + corpo("8")));
        QCOMPARE(lotto.voce.note.count(u"\r\n"), 2);
        QVERIFY(lotto.voce.Riferimento.isEmpty() && !lotto.voce.dt_riferimento.isValid());
        QCOMPARE(lotto.voce.corrispondente.id, 1);
        // Attachment 0 is the invoice file itself and those embedded in it follow. Both bodies
        // carry one of the same name, so the second gets the prefix 2_ and doesn't replace the
        // first.
        QCOMPARE(lotto.allegati.at(1), std::pair(u"n.1_2026.pdf"_s, QByteArray("ciao")));
        QCOMPARE(lotto.allegati.at(2).first, u"2_n.1_2026.pdf");

        // The signature stays around the file that is kept.
        const QByteArray firmata = firmato(fattura());
        // The signed file is accepted as raw bytes and as Base64 text. Attachment 0 must equal the
        // form that came in, and the origin id loses both extensions: IT1_2.xml.p7m gives IT1_2.
        for (const QByteArray &forma : {firmata, firmata.toBase64()}) {
            const Acquisizione letta = leggi(forma, u"IT1_2.xml.p7m"_s);
            QCOMPARE(letta.voce.note.trimmed(), u"Fattura PA (fattura) nr. 7 del 05/03/2026");
            QCOMPARE(letta.voce.id_origine, u"IT1_2");
            QCOMPARE(letta.allegati.at(0), std::pair(u"IT1_2.xml.p7m"_s, forma));
        }
        // A plain invoice under a signed file's name is refused, not read as if it were unsigned
        // XML.
        QVERIFY(rifiutoDi([&] { leggi(fattura(), u"IT1_2.xml.p7m"_s); }).endsWith(u"non è leggibile."));

        // One entity points to a file and the other to a fixed text. Both must come out as they
        // were written, &a;&b;, which shows that neither is expanded while the invoice is read.
        const QByteArray entita = "<!DOCTYPE f [<!ENTITY a SYSTEM 'file:///etc/passwd'><!ENTITY b 'x'>]>";
        QCOMPARE(leggi(entita + fattura(corpo("&a;&b;"))).voce.Riferimento, u"&a;&b;");
        // Cutting the last 9 bytes breaks the closing tag, so the XML can't be loaded. Well-formed
        // XML with another root gets a different message.
        QCOMPARE(rifiutoDi([&] { leggi(fattura().chopped(9)); }), u"Impossibile caricare il file XML");
        QCOMPARE(rifiutoDi([&] { leggi("<altro/>"); }), u"Il file è corrotto oppure non è una fattura PA");
        // Thirty letters and the underscore make a base name of 31 characters, one more than the
        // 30 that the message speaks of.
        QVERIFY(rifiutoDi([&] { leggi(fattura(), QString(30, u'a') + u"_.xml"_s); }).contains(u"30 caratteri"));
        // The content is a good invoice, but the name lacks the underscore that the accepted ones
        // have, so the file is refused by its name.
        QVERIFY(rifiutoDi([&] { leggi(fattura(), u"fattura.xml"_s); }).startsWith(u"Tipo di file non rinosciuto"));
        QCOMPARE(rifiutoDi([&] { leggi({}, u"vuoto.eml"_s); }), u"Il messaggio di posta non è leggibile.");
    }

    void anotherProgramHandsOverADescriptor()
    {
        Ufficio ufficio;
        // The descriptor is loose markup: after Oggetto no tag is closed, and each value runs up
        // to the next tag or the end. The line break inside Oggetto must vanish, so that Doman and
        // da give Domanda.
        const QString percorso =
            file(u"domanda.txt"_s, "<Oggetto>Doman\r\nda</Oggetto><Argomento>iscr*<Email>ignota@posta.it"
                                   "<CodiceFiscale>RSSNNA80A41A944X<FilePath>"
                                       + file(u"lettera.doc"_s, "x").toUtf8());
        // The window is opened before the fork, so that there is somebody listening on the channel
        // when the child connects.
        const auto finestra = ufficio.apri(u"IN"_s);
        const pid_t altro = fork();
        if (altro == 0) {
            QLocalSocket canale;
            canale.connectToServer(CanaleFile::indirizzo());
            // The message is four bytes, 1 0 0 0, then the path in UTF-8 and a closing zero. The
            // length 4 must be given, or QByteArray would stop at the first zero byte.
            canale.write(QByteArray("\1\0\0\0", 4) + percorso.toUtf8() + '\0');
            // _exit skips the destructors and exit handlers, which in the child would work on
            // copies of the parent's objects: its database, window and temporary folder.
            _exit(!canale.waitForBytesWritten());
        }
        // Collects the child, which has finished before the window handles any event. What it
        // wrote waits in the socket until attendi lets the parent read it.
        waitpid(altro, nullptr, 0);
        finestra->attendi([&] { return finestra->attivo(u"cmdConferma"); });
        QCOMPARE(finestra->testo(u"sf_txtNote"), u"Domanda");
        QCOMPARE(finestra->voci(u"lstAllegati"), QStringList{u"lettera.doc"_s});
        QCOMPARE(ufficio.conferma(*finestra), u"Inserito protocollo 0000042");
        QVERIFY(QFile::exists(percorso + u".prot"_s));
    }
};

// The class is declared in this source file, so its meta-object code has to be included here,
// after the class.
PROVA(TestIntake)
#include "test_intake.moc"
