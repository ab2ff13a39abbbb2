/*
 * Checks what leaves the register for an entry: the printed label and receipt, the mail to its
 * correspondent and the export with workbook and attachments. Each test starts from ConAllegati,
 * where entries 41 and 42 have attachments of the same name and different content, so a mix-up of
 * files shows. Settings are put in place before the window is opened, as they decide which
 * commands it offers. The results are read back from the scripted dialog, the printed text or the
 * folder on disk.
 */
#include "office.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/values/files.h"
#include "protocol/directory/printed.h"
#include "protocol/entries/entry_outputs.h"
#include "protocol/entries/list/entry_query.h"
#include "protocol/service/folders.h"
#include "support/impatient_user.h"
#include "support/test_main.h"

#include <QUrlQuery>

using namespace Protocollo;

namespace {

// Outgoing 42, to the member, and 41 each have a file of the same name.
struct ConAllegati : Ufficio
{
    ConAllegati()
    {
        registra(*this, {2026, 0, 42, u"OUT"_s},
                 {{u"tipo_corrispondente"_s, u"A"_s}, {u"id_corrispondente"_s, rossi}, {u"note"_s, u"Quote & more"_s}});
        // There is no WHERE, so all the entries present are marked as having attachments; entry 42
        // has to be registered before this. The member also gets an ordinary address beside the
        // certified one.
        db.eseguiTutti(
            u"UPDATE prot_registrazione SET allegati = 1; UPDATE ragioniere SET ds_internet = 'anna@posta.it'"_s);
        for (const int numero : {41, 42}) {
            const QString cartella = cartellaAllegati(sessione, {2026, 0, numero, u"OUT"_s});
            creaCartella(cartella);
            // The content is the entry's own number, 41 or 42, which tells later whose file was
            // copied or attached.
            scriviFile(cartella + u"/lettera.txt"_s, QByteArray::number(numero));
        }
    }
};

} // namespace

class TestOutputs : public QObject
{
    Q_OBJECT

private slots:
    void receiptAndLabel()
    {
        ConAllegati ufficio;
        // Together with the outgoing one there are now three entries numbered 42, so a label query
        // that looked at the number without the kind would return more than one row.
        registra(ufficio, {2026, 0, 42, u"INT"_s}, {{u"note"_s, u"Verbale"_s}});
        registra(ufficio, {2026, 0, 42, u"IN"_s}, {{u"note"_s, u"Altrui"_s}}); // where each kind has its own numbers
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloEtichetteWord, -1);
        QSettings().setValue(u"EtichetteDirette/StampaDiretta"_s, true);
        // Removes the setting also when a failed check leaves the function early; otherwise direct
        // printing would stay on for later runs.
        const auto ripristina = qScopeGuard([] { QSettings().remove(u"EtichetteDirette"_s); });
        // Takes the place of the label window and keeps what it is handed, so the test can run the
        // query that the window would have received.
        const Controfigura etichette(u"frmetch1");
        for (const auto &[tipo, oggetto] : {std::pair(u"OUT"_s, u"Quote & more"_s), {u"INT"_s, u"Verbale"_s}}) {
            const auto finestra = ufficio.apri(tipo);
            finestra->premi(u"cmdEtichetta");
            const Condizione sql = PreparaQueryStampa(
                ufficio.sessione, etichette.ricevuto().dati.come<EtichetteProtocollo>().QryProtocollo);
            QCOMPARE(colonnaDi(ufficio.db, u"SELECT note FROM (%1)"_s.arg(sql.testo), sql.valori),
                     QStringList{oggetto});
            // The receipt is offered for outgoing entries and not for internal ones, hence the
            // continue below.
            QCOMPARE(finestra->visibile(u"cmdRicevuta"), tipo == u"OUT");
            if (tipo == u"INT")
                continue;
            finestra->premi(u"cmdRicevuta");
            const QString testo = stampato(ufficio, *finestra);
            QVERIFY2(testo.contains(u"n. 42 del 16/03/2026") && testo.contains(oggetto), qPrintable(testo));
            // simplified() turns line breaks and runs of spaces into single spaces, so the match
            // holds wherever the printed line wraps.
            QVERIFY(testo.simplified().contains(u"lettera.txt [Impronta:"));
        }
    }

    void message()
    {
        ConAllegati ufficio;
        QVERIFY(!ufficio.apri(u"OUT"_s)->visibile(u"cmdMailto"));
        // Setting 2 produces a draft message as a document on disk; setting 1, further down, opens
        // a mail address instead. The window is opened anew, since the one above was built without
        // the command.
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloMailto, 2);
        ufficio.apri(u"OUT"_s)->premi(u"cmdMailto");
        const QByteArray bozza = leggiFile(ufficio.dialogo.documenti().value(0));
        for (const char *atteso : {"To: anna@posta.it, anna@pec.it", "PROT. 0000042 DEL 16/03/2026", "lettera.txt"})
            QVERIFY2(bozza.contains(atteso), bozza);
        Voce risposta = Voce::leggi(ufficio.sessione, {2026, 0, 42, u"OUT"_s});
        // Changes the kind on the copy in memory, not in the database: an incoming entry must get
        // the same two addresses.
        risposta.chiave.tipo = u"IN"_s;
        preparaEmail(ufficio.sessione, risposta);
        QVERIFY(leggiFile(ufficio.dialogo.documenti().value(0)).contains("To: anna@posta.it, anna@pec.it"));

        // Catches the address instead of passing it on, so that its parts can be examined.
        struct ConPosta : DialogoProva
        {
            QUrl aperto;
            void apriIndirizzo(const QUrl &indirizzo) override { aperto = indirizzo; }
        } desk;
        const Sessione &s = ufficio.sessione;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloMailto, 1);
        // The same session piece by piece, with desk as its dialog; database, folders and settings
        // are shared with ufficio.
        preparaEmail({s.db, s.schema, s.edizione, s.collegio, s.cartelle, s.impostazioni, desk},
                     Voce::leggi(s, {2026, 0, 42, u"OUT"_s}));
        const QUrlQuery parti(desk.aperto);
        // Here the addresses are joined by a semicolon, where the draft has a comma and a space.
        QCOMPARE(desk.aperto.path(), u"anna@posta.it;anna@pec.it");
        // The subject holds an ampersand. Left unencoded it would end the value there, and the
        // query would give back just the first word.
        QCOMPARE(parti.queryItemValue(u"subject"_s, QUrl::FullyDecoded), u"Quote & more");
        QCOMPARE(leggiFile(parti.queryItemValue(u"attachment"_s, QUrl::FullyDecoded)), "42");
    }

    void nothingLeavesThroughWhoMayNot()
    {
        ConAllegati ufficio;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloMailto, 2);
        // With the list opened for a single member the mail command is absent, although the
        // setting is the one that shows it in the test above.
        const Passaggio diRossi{.operazione = u"OUT"_s, .classe = u"C"_s, .cdMatr = ufficio.rossi};
        QVERIFY(!Pilota(ufficio.sessione, u"frmProtRegistrazione", diRossi).visibile(u"cmdMailto"));

        ufficio.sessione.utente.soloProprie = true;
        // The author of all the entries is changed in turn. A user limited to his own entries
        // keeps mail and attachments when he is the author and loses them when it is somebody
        // else.
        for (const auto &[autore, suoi] : {std::pair(ufficio.sessione.utente.codice, true), {u"LUCIA"_s, false}}) {
            ufficio.db.esegui(u"UPDATE prot_registrazione SET cd_utente = ?"_s, autore);
            const auto finestra = ufficio.apri(u"OUT"_s);
            finestra->apriRiga(u"grdCorrispondenti", 0);
            for (const auto comando : {u"cmdMailto", u"cmdAllegati", u"lstAllegati"})
                QCOMPARE(finestra->attivo(comando), suoi);
        }

        // The first limit is lifted again, so that the level alone accounts for the disabled
        // commands.
        ufficio.sessione.utente.soloProprie = false;
        ufficio.sessione.utente.livello = u"3"_s;
        const auto finestra = ufficio.apri(u"OUT"_s);
        QVERIFY(!finestra->attivo(u"cmdMailto") && !finestra->attivo(u"cmdRicevuta"));
    }

    void aStoppedExportLeavesNoWorkbook()
    {
        ConAllegati ufficio;
        // Breaks off the export by way of an exception. The attachment of 42 has been copied by
        // then, which shows that files are copied before the workbook appears.
        const UtenteImpaziente utente(1);
        const QString cartella = ufficio.sessione.cartelle.padre() + u"Revisore/"_s;
        // Number 0 in the key stands for all the entries of that year and kind.
        const Condizione sql = sqlElenco(ufficio.sessione, {2026, 0, 0, u"OUT"_s});
        QVERIFY_THROWS_EXCEPTION(
            Interrotto, esportaVoci(ufficio.sessione, u"OUT"_s, ufficio.db.tutte(sql.testo, sql.valori), cartella));
        // Hidden files are listed too, so a temporary workbook left behind would be noticed.
        QCOMPARE(QDir(cartella).entryList(QDir::Files | QDir::Hidden), QStringList{u"2026-0000042-lettera.txt"_s});
    }

    void exportOfTheList()
    {
        ConAllegati ufficio;
        const auto finestra = ufficio.apri(u"OUT"_s);
        // No export code has been set yet, and an empty answer must not pass as matching it.
        ufficio.dialogo.scrivi(u""_s);
        finestra->premi(u"cmdEsporta");
        QCOMPARE(ufficio.detto(), u"Inserisci la password");

        ufficio.impostazioni.imposta(Impostazioni::ProtocolloCodiceEsportazione, u"fuori"_s);
        const QString cartella = ufficio.sessione.cartelle.padre() + u"Revisore/"_s;
        ufficio.dialogo.scrivi(u"fuori"_s);
        // The texts are used in order: first the code, then the path. Of the path just the folder
        // counts, because the workbook is saved as fileEsportazione and not as altro.xls.
        ufficio.dialogo.scrivi(cartella + u"altro.xls"_s);
        QCOMPARE(ufficio.conferma(*finestra, u"cmdEsporta"_s),
                 u"Esportazione terminata!\n"_s + cartella + fileEsportazione);
        const Foglio foglio = Foglio::leggi(cartella + fileEsportazione);
        // One row for each entry, the highest number first: row 0 is 42 and row 1 is 41.
        QCOMPARE(foglio.righe.size(), 2u);
        QCOMPARE(foglio.testo(0, foglio.colonna(u"CodiceFiscale")), u"RSSNNA80A41A944X");
        QCOMPARE(foglio.testo(1, foglio.colonna(u"Allegati")).trimmed(), u"2026-0000041-lettera.txt");
        QCOMPARE(leggiFile(cartella + u"2026-0000041-lettera.txt"_s), "41");
        QCOMPARE(leggiFile(cartella + u"2026-0000042-lettera.txt"_s), "42");
    }

    void exportBesideAnother()
    {
        ConAllegati ufficio;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloCodiceEsportazione, u"fuori"_s);
        const QDir cartella(ufficio.sessione.cartelle.padre() + u"Revisore"_s);
        creaCartella(cartella.path());
        scriviFile(cartella.filePath(fileEsportazione), "gennaio");
        // A file of other origin already has the name that the attachment of 41 would get.
        scriviFile(cartella.filePath(u"2026-0000041-lettera.txt"_s), "IN");
        const auto finestra = ufficio.apri(u"OUT"_s);
        // In the first round the last answer is No and the old workbook must survive, which the
        // check at the top of the second round proves. In that round the answer is Si and the
        // workbook is replaced.
        for (const Risposta sostituisce : {Risposta::No, Risposta::Si}) {
            QCOMPARE(leggiFile(cartella.filePath(fileEsportazione)), "gennaio");
            ufficio.dialogo.scrivi(u"fuori"_s);
            ufficio.dialogo.scrivi(cartella.filePath(u"marzo.xls"_s));
            for (const Risposta risposta : {Risposta::Si, Risposta::Si, sostituisce})
                ufficio.dialogo.rispondi(risposta);
            finestra->premi(u"cmdEsporta");
        }
        const Foglio foglio = Foglio::leggi(cartella.filePath(fileEsportazione));
        // The copy takes the free name with (2), and the workbook must point to that name. The
        // file that was there first keeps its content.
        QCOMPARE(foglio.testo(1, foglio.colonna(u"Allegati")).trimmed(), u"2026-0000041-lettera (2).txt");
        QCOMPARE(leggiFile(cartella.filePath(u"2026-0000041-lettera.txt"_s)), "IN");
        QCOMPARE(leggiFile(cartella.filePath(u"2026-0000041-lettera (2).txt"_s)), "41");
    }
};

PROVA(TestOutputs)
#include "test_outputs.moc"
