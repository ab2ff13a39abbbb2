/*
 * Checks the attachments window of a protocol entry, from choosing a file or a message to the
 * stamped copy in the archive, its fingerprint, export and deletion. Ufficio registers an entry
 * and holds the cDocumento that the window works on by pointer, so test and window see the same
 * list. Changes stay provisional until salva carries them into the archive folder. Dialog answers,
 * file choices and the clipboard are queued beforehand in ufficio.dialogo, and the log of
 * activities is read from prot_reg_att.
 */
#include "core/setting_names.h"
#include "platform/mail/message.h"
#include "platform/values/files.h"
#include "protocol/service/attachments.h"
#include "protocol/service/fingerprint.h"
#include "support/driver.h"
#include "support/imap_server.h"
#include "support/sample_pdf.h"
#include "support/test_entries.h"
#include "support/test_main.h"

using namespace Protocollo;

namespace {

struct Ufficio : RegistroProva
{
    // The document is made last, after the session, the settings and the entry it is built from
    // are in place; that is why it is an optional. The default key is entry 42 of 2026, which the
    // paths and the stamp below refer to.
    explicit Ufficio(const Chiave &chiave = {2026, 0, 42, u"IN"_s})
    {
        sessione.collegio.codiceIpa = u"ord_bo"_s;
        impostazioni.imposta(Impostazioni::ProtocolloInformatico, 1);
        impostazioni.imposta(Impostazioni::ProtocolloSegnatura, u"T|6|8|N|0|"_s);
        documento.emplace(sessione, registra(*this, chiave), dialogo.oggi());
    }
    // Hands out the address of the document, not a copy. It stays valid as long as Ufficio lives
    // and documento is not filled anew.
    Passaggio allegati(bool ReadOnly = false) { return {.dati = AllegatiDaGestire{&*documento, ReadOnly}}; }
    QString file(const QString &nome, const QByteArray &contenuto) const
    {
        scriviFile(scrivania.filePath(nome), contenuto);
        return scrivania.filePath(nome);
    }
    // Stores the pending changes in the order the deposit asks for: put the files in place,
    // confirm, and after that drop the temporary ones.
    void salva()
    {
        Deposito deposito = documento->SalvaAllegati();
        deposito.metti();
        deposito.conferma();
        documento->EliminaTemp();
    }
    QStringList attivita()
    {
        return colonnaDi(db, u"SELECT tipo || ' ' || attivita FROM prot_reg_att ORDER BY Progressivo"_s);
    }

    // Declared before the document, so it is destroyed after it and the folder outlasts the object
    // that may refer to files in it.
    const QTemporaryDir scrivania;
    std::optional<cDocumento> documento;
};

// Gives the digits of the cmdOK buttons that are both visible and enabled, such as "06". Button 4
// is left out of the check.
QString attivi(Pilota &allegati)
{
    QString indici;
    for (const QChar indice : u"01235678"_s) {
        if (allegati.visibile(QString(u"cmdOK"_s + indice)) && allegati.attivo(QString(u"cmdOK"_s + indice)))
            indici += indice;
    }
    return indici;
}

} // namespace

class TestAttachmentsWindow : public QObject
{
    Q_OBJECT

private slots:
    void aLetterIsAttachedCheckedAndGoesWithItsEntry()
    {
        Ufficio ufficio;
        Pilota allegati(ufficio.sessione, u"frmAllegati", ufficio.allegati());
        ufficio.dialogo.scrivi(ufficio.file(u"lettera.pdf"_s, pdfDiProva()));
        allegati.premi(u"cmdOK0");
        QVERIFY(allegati.esito().confermato);
        ufficio.salva();
        const QString lettera = ufficio.sessione.cartelle.scan() + u"IN-OUT/2026/2026-42/lettera.pdf"_s;
        // The stamp is written into the PDF itself: IPA code, register, number padded to seven
        // digits and date, taken from the session and the entry.
        QVERIFY(testoDelPdf(leggiFile(lettera))
                    .contains(u"Cod.IPA: ord_bo - Cod.Registro: IN - Prot.N. 0000042 del 16/03/2026"));
        QCOMPARE(QFileInfo(lettera + u".sha256"_s).size(), 66);

        ufficio.dialogo.detti();
        allegati.premi(u"cmdOK2");
        const QString copia = ufficio.dialogo.documenti().value(0);
        // What is opened is a copy with the same content, so a change made in the viewer does not
        // reach the archive.
        QVERIFY(copia != lettera && leggiFile(copia) == leggiFile(lettera));
        allegati.premi(u"cmdOK8");
        QCOMPARE(allegati.testo(u"txtImpronta"), u"Impronta del file: lettera.pdf\n"_s + *improntaArchiviata(lettera));
        QCOMPARE(ufficio.dialogo.detti(), QStringList());
        // Alters a single byte and keeps the length, so only a comparison of the contents can
        // notice it. The stored fingerprint stays as it was and the next check has to complain.
        scriviFile(lettera, leggiFile(lettera).replace(1, 1, "Q"));
        allegati.premi(u"cmdOK8");
        QCOMPARE(ufficio.dialogo.detti(),
                 QStringList{u"Attenzione, l'impronta del file in archivio non corriponde all'impronta attuale!"_s});
        // Only the first two lines are compared, since the second check of the fingerprint comes
        // after them.
        QCOMPARE(ufficio.attivita().mid(0, 2),
                 QStringList({u"IN Attivato visualizzazione dell'allegato lettera.pdf"_s,
                              u"IN Attivato controllo impronta dell'allegato lettera.pdf"_s}));
        allegati.premi(u"cmdOK4");

        Pilota elimina(ufficio.sessione, u"frmProtElimina");
        elimina.premi(u"cmdRicerca");
        ufficio.dialogo.rispondi(Risposta::Si);
        elimina.premi(u"cmdElimina");
        QCOMPARE(ufficio.dialogo.detti().last(), u"Protocollo eliminato!"_s);
        QCOMPARE(elimina.testo(u"lblMessaggio"), u"Nessun protocollo trovato!"_s);
        QVERIFY(!QFileInfo::exists(QFileInfo(lettera).path()));
        // The entry's earlier activities have gone with it; the deletion itself is what remains in
        // the log.
        QCOMPARE(ufficio.attivita(), QStringList{u"DEL Attivato eliminazione dell'ultimo protocollo inserito"_s});
    }

    // Compares the offered buttons as strings of digits: first with an empty list, then with one
    // attachment, then for a user with few rights.
    void commandsFollowTheListAndTheRights()
    {
        Ufficio ufficio;
        const auto comandi = [&](bool ReadOnly) {
            Pilota allegati(ufficio.sessione, u"frmAllegati", ufficio.allegati(ReadOnly));
            return attivi(allegati);
        };
        QCOMPARE(comandi(false), u"06"_s);
        QCOMPARE(comandi(true), u"2358"_s);
        ufficio.documento->NuovoAllegato(u"a.txt"_s, "a");
        QCOMPARE(comandi(false), u"0123568"_s);

        const QString chiave = u"FreeViewer/Shell/Open/Command"_s;
        // Both places are filled in one call, so the "%1" given as the second value stays as it is
        // and becomes the command's own placeholder. The program's name has a blank in it, which
        // makes the quotes around the path necessary.
        QSettings().setValue(chiave, u"\"%1\" \"%2\""_s.arg(ufficio.file(u"Free Viewer.exe"_s, {}), u"%1"_s));
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloInformatico, 0);
        ufficio.sessione.utente = {.codice = u"ANNA"_s, .livello = u"2"_s, .diritti = {{Area::Protocollo, Aprire}}};
        const QString soloApertura = comandi(false);
        // The key is removed before the comparison, because a failing QCOMPARE leaves the function
        // at once and would let the setting reach later tests.
        QSettings().remove(chiave);
        // The registered viewer brings in button 7. The right to open leaves 2, while adding,
        // removing and exporting are gone.
        QCOMPARE(soloApertura, u"27"_s);
    }

    void filesArePastedAndRemoved()
    {
        Ufficio ufficio;
        Pilota allegati(ufficio.sessione, u"frmAllegati", ufficio.allegati());
        const QString primo = ufficio.file(u"a.txt"_s, "a");
        // Four paths are copied and the question counts all four. The repeated a.txt is refused
        // with a message, the missing file is passed over without one, and two attachments remain.
        ufficio.dialogo.copiaFile({primo, primo, u"/non/esiste"_s, ufficio.file(u"b.txt"_s, "b")});
        ufficio.dialogo.rispondi(Risposta::Si);
        allegati.premi(u"mnuIncolla");
        QCOMPARE(ufficio.dialogo.detti(), QStringList({u"Confermi l'inserimento di n. 4 documenti copiati?"_s,
                                                       u"Esiste già un allegato con lo stesso nome!"_s}));
        allegati.vaiA(u"lstAllegati", 0);
        // The answer No must leave the row in place; the second round then removes the same a.txt.
        for (const Risposta risposta : {Risposta::No, Risposta::Si}) {
            ufficio.dialogo.rispondi(risposta);
            allegati.premi(u"cmdOK1");
        }
        QCOMPARE(ufficio.documento->nomi(), QStringList{u"b.txt"_s});
        QCOMPARE(allegati.righe(u"lstAllegati"), 1);
    }

    void everythingIsExportedIntoAFolderOfItsOwn()
    {
        Ufficio ufficio({2003, 3, 125, u"IN"_s});
        // The first name tries to climb out of the export folder; it has to arrive as plain
        // fuori.txt inside it. The second has the same name as an attachment of the entry itself.
        const QList<Posta::Allegato> dentro{{u"../../fuori.txt"_s, u"text/plain"_s, "1"},
                                            {u"z.txt"_s, u"text/plain"_s, "2"}};
        ufficio.documento->NuovoAllegato(u"m.eml"_s, Posta::Messaggio{.testo = u"x"_s, .allegati = dentro}.eml());
        // The attachment stays in the list but its file is gone, so each export stumbles over it
        // and asks what to do.
        eliminaFile(ufficio.documento->NuovoAllegato(u"perso.txt"_s, "p").FullPathName);
        ufficio.documento->NuovoAllegato(u"z.txt"_s, "z");
        Pilota allegati(ufficio.sessione, u"frmAllegati", ufficio.allegati(true));
        // Every part of the entry's key goes into the folder name, so exports of different entries
        // to one place stay apart.
        const QDir uscita(ufficio.scrivania.filePath(u"IN-2003-3-125"_s));
        const auto esporta = [&](std::initializer_list<Risposta> risposte) {
            ufficio.dialogo.scrivi(ufficio.scrivania.path());
            for (const Risposta risposta : risposte)
                ufficio.dialogo.rispondi(risposta);
            allegati.premi(u"cmdOK5");
            return uscita.entryList(QDir::Files).join(u'|');
        };
        // m.eml goes out, perso.txt fails, fails again on Riprova, and Interrompi stops the run
        // before z.txt. What has been exported up to then stays and is logged.
        QCOMPARE(esporta({Risposta::Riprova, Risposta::Interrompi}), u"m.eml"_s);
        QCOMPARE(ufficio.attivita(), QStringList{u"IN Attivato esportazione dell'allegato m.eml"_s});
        // Ignora passes over perso.txt this time, so the run gets to z.txt and to the attachments
        // inside the message. The entry's own file keeps the name z.txt, and the one from the
        // message becomes "z (2).txt".
        QCOMPARE(esporta({Risposta::Si, Risposta::Ignora, Risposta::Si}), u"fuori.txt|m.eml|z (2).txt|z.txt"_s);
        QCOMPARE(leggiFile(uscita.filePath(u"z.txt"_s)), "z");
    }

    void anExportReplacesNoOtherEntrysDocument()
    {
        Ufficio ufficio;
        ufficio.documento->NuovoAllegato(u"lettera.txt"_s, "42");
        // This is the archive folder of entry 41, holding a file with the same name as the
        // attachment of entry 42. The export into it must be refused, the one to the desktop must
        // succeed.
        const QString altra = ufficio.sessione.cartelle.scan() + u"IN-OUT/2026/2026-41/"_s;
        creaCartella(altra);
        scriviFile(altra + u"lettera.txt"_s, "41");
        Pilota allegati(ufficio.sessione, u"frmAllegati", ufficio.allegati(true));
        allegati.vaiA(u"lstAllegati", 0);
        for (const QString &cartella : {altra, ufficio.scrivania.path()}) {
            ufficio.dialogo.scrivi(cartella);
            allegati.premi(u"cmdOK3");
        }
        QVERIFY(ufficio.dialogo.detti().value(0).contains(u"conservato dall'ufficio"));
        QCOMPARE(leggiFile(altra + u"lettera.txt"_s), "41");
        QCOMPARE(leggiFile(ufficio.scrivania.filePath(u"lettera.txt"_s)), "42");

        scriviFile(ufficio.scrivania.filePath(u"lettera.txt"_s), "sua");
        ufficio.dialogo.scrivi(ufficio.scrivania.path());
        // In an ordinary folder the user decides: after No his own file of that name keeps its
        // content.
        ufficio.dialogo.rispondi(Risposta::No);
        allegati.premi(u"cmdOK3");
        QCOMPARE(leggiFile(ufficio.scrivania.filePath(u"lettera.txt"_s)), "sua");
    }

    void aMessageOfTheInboxReplacesTheAttachments()
    {
        Ufficio ufficio;
        ufficio.documento->NuovoAllegato(u"vecchio.txt"_s, "v");
        // Puts vecchio.txt in the archive first, so that the import has something stored to
        // replace.
        ufficio.salva();
        Pilota allegati(ufficio.sessione, u"frmAllegati", ufficio.allegati());
        ufficio.dialogo.rispondi(Risposta::Ok);
        allegati.premi(u"cmdOK6");
        QVERIFY(ufficio.dialogo.detti().last().startsWith(u"Account IMAP non trovato nella configurazione!"));

        ServerImap server;
        SalvaCfgImap(ufficio.sessione, 3, server.account());
        // The first name carries a Windows path, which must be cut off; what remains differs from
        // the second by case alone. They arrive as a.pdf and 2_A.PDF, so neither overwrites the
        // other on a file system that ignores case.
        const QList<Posta::Allegato> dentro{{u"C:\\x\\a.pdf"_s, u"application/pdf"_s, "1"},
                                            {u"A.PDF"_s, u"application/pdf"_s, "2"}};
        server.consegna("From: zeta@esempio.it\r\nSubject: Prima\r\n\r\nVecchia",
                        QDateTime(QDate(2023, 12, 1), QTime(9, 0)));
        server.consegna(
            Posta::Messaggio{.mittente = {u"Anna"_s, u"a@esempio.it"_s}, .testo = u"Città"_s, .allegati = dentro}.eml(),
            QDateTime(QDate(2024, 1, 31), QTime(15, 45, 10)));
        allegati.quandoSiApre(u"frmEmail", [&](Pilota &posta) {
            // The newest message comes first although it was delivered last. The sender appears by
            // name, or by address where there is no name.
            QCOMPARE(posta.colonna(u"lvwElenco", u"mittente"), QStringList({u"Anna"_s, u"zeta@esempio.it"_s}));
            posta.vaiA(u"lvwElenco", 1);
            QCOMPARE(posta.testo(u"txtNote"), u"Vecchia"_s);
            posta.vaiA(u"lvwElenco", 0);
            QCOMPARE(posta.righe(u"lstAllegati"), 2);
            // The check at the head of the loop runs before each answer, so in the second round it
            // proves that Annulla has changed nothing. Ok then replaces the list.
            for (const Risposta risposta : {Risposta::Annulla, Risposta::Ok}) {
                QCOMPARE(ufficio.documento->nomi(), QStringList{u"vecchio.txt"_s});
                ufficio.dialogo.rispondi(risposta);
                posta.premi(u"cmdOk0");
            }
        });
        ufficio.dialogo.rispondi(Risposta::Ok);
        allegati.premi(u"cmdOK6");
        // The text of the message becomes a file named after its delivery: 31 January 2024,
        // 15:45:10 gives 240131154510.
        const QStringList importati{u"Email240131154510.txt"_s, u"a.pdf"_s, u"2_A.PDF"_s};
        QCOMPARE(ufficio.documento->nomi(), importati);
        QCOMPARE(leggiFile(ufficio.documento->allegati()[0].FullPathName), "Città\r\n");
        QCOMPARE(allegati.righe(u"lstAllegati"), 3);
        QCOMPARE(server.letti(), 0);

        // Whoever gives the change up has the old ones still.
        const QDir archivio(ufficio.documento->Cartella());
        QCOMPARE(archivio.entryList(QDir::Files), QStringList({u"vecchio.txt"_s, u"vecchio.txt.sha256"_s}));
        // A second document read from the same key still finds the old attachment, since the
        // replacement so far exists only in the object the window works on.
        QCOMPARE(cDocumento(ufficio.sessione, ufficio.documento->chiave()).nomi(), QStringList{u"vecchio.txt"_s});
        QVERIFY(ufficio.documento->Modifiche().contains(u"Rimosso allegato [vecchio.txt]"));
        QVERIFY(ufficio.documento->inArchivio());
        ufficio.salva();
        // The patterns leave out the .sha256 files, so just the three imported ones are counted.
        // The old attachment must go together with its fingerprint.
        QCOMPARE(archivio.entryList({u"*.txt"_s, u"*.pdf"_s}, QDir::Files).size(), 3);
        QVERIFY(!archivio.exists(u"vecchio.txt"_s) && !archivio.exists(u"vecchio.txt.sha256"_s));
    }
};

PROVA(TestAttachmentsWindow)
#include "test_attachments_window.moc"
