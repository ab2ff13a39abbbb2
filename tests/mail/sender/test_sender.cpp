/*
 * Sends mail, certified mail and faxes through the real classes and looks at what comes out at the
 * far end: the messages a local SMTP server took, the rows and copies left in the mail log, the
 * arguments a fax command received. The tests in the middle and towards the end follow the
 * recipient lists of Coda in its two tables, from delivery through setting aside to deletion, and
 * the conversion of lists in older forms. Each test that needs a register builds its own
 * RegistroProva, so no state passes between tests. Answers to dialogs are queued before the call
 * that asks for them.
 */
#include "core/local_database.h"
#include "core/setting_names.h"
#include "mail/sender/email.h"
#include "mail/sender/fax.h"
#include "mail/sender/queue.h"
#include "mail/sender/queue_tables.h"
#include "mail/sender/sent_mail.h"
#include "platform/values/files.h"
#include "support/impatient_user.h"
#include "support/mail_server.h"
#include "support/test_main.h"
#include "support/test_register.h"

#include <QDirIterator>

using namespace Spedizione;

namespace {

// Entries of altro replace those of valori under the same name, so a test can take the server's
// ready-made account and change single fields. The key is read on the connection that made the
// insert, before that connection closes.
int conAccount(RegistroProva &registro, QVariantMap valori, const QVariantMap &altro = {})
{
    const auto posta = ApriDB(registro.sessione);
    valori.insert(altro);
    posta->inserisci(u"Account"_s, valori);
    return int(posta->ultimaChiave());
}

// Gives the first line of the error's message, so that details on later lines don't matter to the
// comparison. An empty result means that nothing was thrown; an exception other than Errore passes
// through and fails the test.
QString errore(const std::function<void()> &azione)
{
    try {
        azione();
    } catch (const Errore &errore) {
        return QString::fromUtf8(errore.what()).section(u'\n', 0, 0);
    }
    return {};
}

} // namespace

class TestSender : public QObject
{
    Q_OBJECT

private slots:
    void anEmailIsSentLoggedAndArchived()
    {
        RegistroProva registro;
        ServerSmtp server;
        clsEmail email(registro.sessione,
                       conAccount(registro, server.account(),
                                  {{u"BccEmail"_s, u"copia@esempio.it"_s}, {u"TestoFinale"_s, u"-- Ordine"_s}}));
        // The question mark parts two addresses within one field, and the blank before the first
        // must not end up in the address.
        email.InviaEmail(u" anna@esempio.it?bruno@esempio.it"_s, u"carla@esempio.it"_s,
                         {.oggetto = u"Conferma"_s, .messaggio = u"<html>Uno\r\nDue"_s, .registra = true});

        // With nothing received value(0) gives an empty entry, so the test fails on the comparison
        // and not on an index out of range.
        const auto ricevuto = server.ricevuti().value(0);
        // The server is told every recipient in the order To, Cc and then the account's own
        // BccEmail, which the caller never passed.
        QCOMPARE(ricevuto.destinatari.join(u' '),
                 u"anna@esempio.it bruno@esempio.it carla@esempio.it copia@esempio.it"_s);
        // A text that begins with <html> is kept as HTML. Its \r\n becomes a single <BR>, not two,
        // and the account's TestoFinale follows directly with nothing put between them.
        QCOMPARE(Posta::Messaggio::leggi(ricevuto.eml).html.trimmed(), u"<html>Uno<BR>Due-- Ordine"_s);
        const auto posta = ApriDB(registro.sessione);
        // The columns are glued together to be checked at once: H, 2026-03-16, PROVA, the first
        // recipient, I. In SQL a NULL in any of them makes the whole result NULL, so a column left
        // unfilled fails the comparison as well.
        QCOMPARE(posta->valore(u"SELECT TipoContenuto || DataInvio || InsUtente || Destinatario || Invio.FlagInvio "
                               "FROM Invio JOIN Destinatario USING (IdInvio)"_s),
                 u"H2026-03-16PROVAanna@esempio.itI"_s);
        // The copy lies under the year of sending and is named after the number of its log row,
        // here 1 in 2026.
        const QString copia = registro.sessione.cartelle.database + u"VekMailFax/2026/OUT/1.eml"_s;
        QCOMPARE(Posta::Messaggio::leggiFile(copia).oggetto, u"Conferma"_s);
        QCOMPARE(registro.dialogo.detti(), QStringList());
        // Of the shared files the register alone takes part in its saves.
        QCOMPARE(registro.db.valore(u"SELECT group_concat(name) FROM pragma_database_list WHERE file LIKE '%/Db/%'"_s),
                 u"main"_s);

        // Once the server has it, a failed log is no failed sending.
        posta->esegui(u"CREATE TRIGGER guasto BEFORE INSERT ON Destinatario BEGIN "
                      "SELECT RAISE(ABORT, 'guasto'); END"_s);
        // The trigger lets the row in Invio through and stops the one in Destinatario. The call
        // must still return normally, because an error here would invite the user to send the same
        // mail twice; he is told by a message instead.
        email.InviaEmail(u"anna@esempio.it"_s, {}, {.messaggio = u"Testo"_s, .registra = true});
        QVERIFY(registro.dialogo.detti().value(0).startsWith(u"Errore durante il salvataggio dell'email: "));
        // Still one: the Invio row written before the trigger struck was taken back together with
        // the rest, so no log entry without recipients stays behind.
        QCOMPARE(posta->valore(u"SELECT COUNT(*) FROM Invio"_s), 1);

        // A log put back from a copy gives numbers again that it had given to others.
        posta->esegui(u"DROP TRIGGER guasto"_s);
        // The failed log was undone, so the next row gets number 2 and its copy wants the name
        // 2.eml, which this file already holds.
        const QString seconda = registro.sessione.cartelle.database + u"VekMailFax/2026/OUT/2.eml"_s;
        scriviFile(seconda, "a Bruno");
        email.InviaEmail(u"anna@esempio.it"_s, {},
                         {.oggetto = u"Decisione"_s, .messaggio = u"Testo"_s, .registra = true});
        QCOMPARE(Posta::Messaggio::leggiFile(seconda).oggetto, u"Decisione"_s);
        // The earlier file must not be lost to the new one. It is looked for by name at any depth
        // beneath the scan folder, so the test doesn't depend on the subfolder it was moved to.
        QDirIterator accantonati(registro.sessione.cartelle.scan(), {u"2.eml"_s}, QDir::Files,
                                 QDirIterator::Subdirectories);
        QVERIFY(accantonati.hasNext());
        QCOMPARE(leggiFile(accantonati.next()), "a Bruno");
    }

    void aTypedTextKeepsWhatLooksLikeATag()
    {
        RegistroProva registro;
        const clsEmail email(registro.sessione, conAccount(registro, {{u"TestoFinale"_s, u"<b>Ordine</b>"_s}}));
        // An address in angle brackets and a name ending in .html are not enough to make the text
        // HTML. It is escaped and its line break becomes <BR>, while TestoFinale goes in as it is,
        // tags included: <b>Ordine</b> stays bold.
        QCOMPARE(email.corpo(u"Scrivere a <anna.rossi@ordine.it>\no leggere x.it/a.html"_s).html,
                 u"Scrivere a &lt;anna.rossi@ordine.it&gt;<BR>o leggere x.it/a.html<b>Ordine</b>"_s);
        // Here a real tag is present, so the text goes through unescaped; otherwise the reader
        // would see the tags themselves.
        QCOMPARE(email.corpo(u"<p>a.html</p>"_s).html, u"<p>a.html</p><b>Ordine</b>"_s);
    }

    void certifiedMailShowsItsCopyAndRefusesWhatCannotGo()
    {
        RegistroProva registro(u"PROTOCOLLO"_s);
        ServerSmtp server(ServerSmtp::Implicita);
        // One account serves for the whole test. InviaEmail must turn it down and InviaPec must
        // accept it.
        clsEmail pec(registro.sessione,
                     conAccount(registro, server.account(), {{u"BccEmail"_s, u"copia@esempio.it"_s}}));
        const Posta::Indirizzo anna{u"Anna"_s, u"anna@pec.example"_s};
        QCOMPARE(errore([&] { pec.InviaEmail(anna.indirizzo, {}, {}); }), u"L'account selezionato è una PEC!"_s);
        // A file that can't be found stops the sending; the mail must not go out without its
        // attachment.
        QCOMPARE(errore([&] { pec.InviaPec(anna, {.allegati = {u"/manca.pdf"_s}}); }),
                 u"Errore durante la creazione degli allegati:"_s);
        // Only images whose source the program can resolve may stay in the text. A data: source
        // and the file path in the next check both end in an error, though with different
        // messages.
        QVERIFY(errore([&] {
                    pec.InviaPec(anna, {.messaggio = u"<html><img src=\"data:x\">"_s});
                }).contains(u"percorso non riconosciuto"));
        QCOMPARE(errore([&] { pec.InviaPec(anna, {.messaggio = u"<html><img src=\"file:///etc/passwd\">"_s}); }),
                 u"Errore durante il caricamento del testo del messaggio HTML"_s);
        // The server turns this address down, and the error names the person, Bruno, and not his
        // address.
        QCOMPARE(errore([&] {
                     pec.InviaPec({u"Bruno"_s, u"b@rifiutato.example"_s}, {});
                 }),
                 u"Errore durante l'invio della Pec a Bruno!"_s);
        // Five attempts have failed by now and none may have left a message at the server. The
        // check has to come before the good sending below, which does leave one.
        QVERIFY(server.ricevuti().isEmpty());

        pec.InviaPec(anna, {.messaggio = u"Testo"_s, .confermaLettura = true, .registra = true});
        const auto letto = Posta::Messaggio::leggi(server.ricevuti().value(0).eml);
        // Compares name and address together, so a recipient sent without his name would fail
        // here.
        QCOMPARE(letto.a, QList{anna});
        // The account's BccEmail, hidden in ordinary mail, appears among the Cc recipients of
        // certified mail.
        QCOMPARE(letto.cc.value(0).indirizzo, u"copia@esempio.it"_s);
        // The caller asked for a reading receipt, yet the certified message must not carry the
        // request.
        QVERIFY(!letto.confermaLettura);
        QVERIFY(
            !ApriDB(registro.sessione)->esiste(u"SELECT 1 FROM Invio"_s)); // the protocol's own program keeps no log
    }

    void olderPasswordsAreReadAndProtected()
    {
        RegistroProva registro;
        // The same password in two stored forms, one of them plain. Both have to read back as aB1.
        const QList<int> account{conAccount(registro, {{u"SmtpPassword"_s, u"aB1"_s}}),
                                 conAccount(registro, {{u"SmtpPassword"_s, u"þÂ„b"_s}})};
        // A password of one blank counts as none: CifraPassword leaves it out, and so the first
        // round gives 2 and not 3.
        conAccount(registro, {{u"SmtpPassword"_s, u" "_s}});
        // The passwords are read before CifraPassword runs in each round. The first round
        // therefore reads the old forms and the second the protected ones, and a second run finds
        // nothing left to do.
        for (const int daCifrare : {2, 0}) {
            for (const int id : account)
                QCOMPARE(passwordInChiaro(registro.sessione, CaricaAccount(registro.sessione, id)), u"aB1"_s);
            QCOMPARE(CifraPassword(registro.sessione), daCifrare);
        }
        QVERIFY(!CaricaAccount(registro.sessione, account[0]).SmtpPassword.contains(u"aB1"));

        // A colleague's window may still show the one that is deleted.
        registro.dialogo.rispondi(Risposta::Si);
        QVERIFY(EliminaAccount(registro.sessione, account[0]));
        // Saving must not quietly bring back a deleted account or create one under a number that
        // never existed; both end in the same error.
        for (const int id : {account[0], 99})
            QCOMPARE(errore([&] { SalvaAccount(registro.sessione, {.IdAccount = id}, u"x"_s); }),
                     u"Account non trovato!"_s);
    }

    void theDatabaseIsFoundAndBroughtUpToDate()
    {
        RegistroProva registro;
        const QString percorso = percorsoPosta(registro.sessione);
        // Takes away a column that the present layout has, so the file looks like one of an older
        // version. The temporary connection closes at the end of the statement, before ApriDB
        // opens the file itself.
        Database(percorso).esegui(u"ALTER TABLE Account DROP COLUMN TimerSecondi"_s);
        // Stores the given path in the settings, tries to open the database and returns the error,
        // or an empty text when it opened.
        const auto con = [&](const QString &nota) {
            registro.impostazioni.imposta(Impostazioni::VekMailFaxDB, nota);
            return errore([&] { ApriDB(registro.sessione); });
        };
        // A missing setting and a path to nothing are told apart, since the user has to mend them
        // differently. The third call finds the file and must also put the dropped column back,
        // which the line after it checks.
        QCOMPARE(con({}), u"Attenzione, servizio VekMailFax non configurato!"_s);
        QCOMPARE(con(percorso + u'x'), u"Attenzione, database VekMailFax non trovato o percorso non corretto!"_s);
        QCOMPARE(con(percorso), QString());
        QVERIFY(Database(percorso).esisteColonna(u"Account"_s, u"TimerSecondi"_s));
        // The error of this call is not looked at; it serves to leave a bare file name without a
        // folder in the settings. The archive is then sought beneath cartelle.padre(), as
        // year/OUT/number, here 2025/OUT/7.eml.
        con(u"VekMailFax.mdb"_s);
        QCOMPARE(fileArchiviato(registro.sessione, {7, 2025}),
                 registro.sessione.cartelle.padre() + u"VekMailFax/2025/OUT/7.eml"_s);
    }

    void addressesAreCheckedLoosely()
    {
        // Blanks around the address, an empty part before the @ and a second @ all pass. The check
        // is there to catch slips of typing, not to enforce the mail standard.
        for (const QString &buono : {u" d'amico@esempio.it "_s, u"@esempio.it"_s, u"a@b@c.it"_s})
            QVERIFY2(ControllaIndirizzoEmail(buono), qPrintable(buono));
        // Refused are a blank inside the address, a last part of one letter and an address without
        // an @.
        for (const QString &errato : {u"a b@esempio.it"_s, u"a@esempio.i"_s, u"a.esempio.it"_s})
            QVERIFY2(!ControllaIndirizzoEmail(errato), qPrintable(errato));
    }

    void aDraftIsWrittenForTheMailProgram()
    {
        const QString file = CreaEML({}, u"a@esempio.it?b@esempio.it"_s, {}, u"c@esempio.it"_s,
                                     {.oggetto = u"Prot. 42"_s, .messaggio = u"Testo"_s});
        const auto letto = Posta::Messaggio::leggiFile(file);
        // Removed before the comparisons, because a failed QCOMPARE leaves the function at once
        // and the file would stay on the disk.
        QFile::remove(file);
        QCOMPARE(letto.a.size(), 2);
        // The hidden recipient has to stand in the draft itself, since it is another program that
        // will send it.
        QCOMPARE(letto.ccn.size(), 1);
        QCOMPARE(letto.oggetto, u"Prot. 42"_s);
    }

    void aNewListSetsOnlyItsOwnWorkstationAside()
    {
        RegistroProva registro;
        // A copy of the session on the same database that differs only in its workstation, so the
        // two have nothing but that name to keep their lists apart.
        Sessione altra = registro.sessione;
        altra.postazione = u"ALTRA"_s;
        for (const Coda::Tabella tabella : {Coda::tmpMailFax, Coda::tmppf}) {
            Coda coda(registro.sessione, tabella);
            Coda(altra, tabella).consegna({{u"C"_s, 9, u"ALTRUI"_s, Canale::Email}});
            coda.consegna({{u"C"_s, 1, u"ROSSI"_s, Canale::Email}});
            // ROSSI's list was the current one and is set aside by this delivery; VERDI and NERI
            // take its place.
            coda.consegna({{u"C"_s, 2, u"VERDI"_s, Canale::Pec}, {u"P"_s, 2, u"NERI"_s, Canale::Pec}});
            {
                // The user breaks off only within this block. The interrupted delivery must leave
                // everything as it was: neither BLU nor GIALLI comes in, and VERDI and NERI are
                // neither set aside nor lost.
                const UtenteImpaziente utente(1);
                QVERIFY_THROWS_EXCEPTION(Interrotto, coda.consegna({{u"C"_s, 3, u"BLU"_s, Canale::Pec},
                                                                    {u"C"_s, 4, u"GIALLI"_s, Canale::Pec}}));
            }
            QCOMPARE(coda.totali().perCanale.value(Canale::Pec), 2);
            coda.elimina();
            // After elimina the current list is gone for good and doesn't turn up among the recent
            // ones. Only ROSSI's is left there, and ALTRUI of the other workstation isn't counted.
            // The condition is kept and used again below, after the recent lists are deleted.
            const Condizione recenti = coda.recenti();
            const std::vector<Record> elenchi = registro.db.tutte(recenti.testo, recenti.valori);
            QCOMPARE(elenchi.size(), 1u);
            QCOMPARE(Coda(registro.sessione, tabella, elenchi[0].lungo(u"ID")).righe(u"ds_dest"_s).at(0).testo(0),
                     u"ROSSI"_s);
            coda.consegna({{u"C"_s, 3, u"BLU"_s, Canale::Email}});
            // Deletes what was set aside and nothing else: BLU in the current list and the other
            // workstation's ALTRUI are still there.
            coda.eliminaRecenti();
            QVERIFY(!registro.db.esiste(recenti.testo, recenti.valori));
            QCOMPARE(coda.conta(), 1);
            QCOMPARE(Coda(altra, tabella).conta(), 1);
        }
    }

    void whoMayNotSeeTheProtocolFindsOnlyHisOwnLists()
    {
        RegistroProva registro;
        Sessione anna = registro.sessione;
        // Anna and Ugo share the workstation and differ only in their code. At this level each
        // sees his own lists, while the register's own session sees those of both.
        anna.utente = {.codice = u"ANNA"_s, .livello = u"2"_s};
        Sessione ugo = anna;
        ugo.utente.codice = u"UGO"_s;
        for (const Coda::Tabella tabella : {Coda::tmpMailFax, Coda::tmppf}) {
            // The current list, then the recent ones.
            const auto vede = [tabella](const Sessione &chi) {
                const auto nomi = [](const Coda &elenco) {
                    QString tutti;
                    for (const Record &riga : elenco.righe(u"ds_dest"_s))
                        tutti += riga.testo(0);
                    return tutti;
                };
                const Coda corrente(chi, tabella);
                QStringList elenchi{nomi(corrente)};
                // Each recent list adds a bar, so an empty text means nothing at all, and "|VERDI"
                // means an empty current list with one recent list behind it.
                const Condizione recenti = corrente.recenti();
                for (const Record &elenco : chi.db.tutte(recenti.testo, recenti.valori))
                    elenchi << nomi(Coda(chi, tabella, elenco.lungo(u"ID")));
                return elenchi.join(u'|');
            };
            Coda(registro.sessione, tabella).consegna({{u"C"_s, 1, u"ROSSI"_s, Canale::Email}});
            registro.db.esegui(u"UPDATE tmpMailFax SET cd_utente = NULL"_s); // as earlier versions left it
            Coda(anna, tabella).consegna({{u"C"_s, 2, u"VERDI"_s, Canale::Email}});
            // The current list is Anna's and the one behind it has no owner, so neither may show
            // up for Ugo.
            QCOMPARE(vede(ugo), QString());
            // Ugo can't add to a list that he may not see. Anna's is set aside and NERI begins a
            // new one, which is why VERDI moves behind the bar for her.
            Coda(ugo, tabella).aggiungi({{u"C"_s, 3, u"NERI"_s, Canale::Email}});
            QCOMPARE(vede(ugo), u"NERI"_s);
            QCOMPARE(vede(anna), u"|VERDI"_s);
            QCOMPARE(vede(registro.sessione), u"NERI|VERDI|ROSSI"_s);

            // An empty delivery only sets the current list aside. Ugo's deletion then takes NERI,
            // his own, and leaves VERDI and the ownerless ROSSI alone.
            Coda(ugo, tabella).consegna({});
            Coda(ugo, tabella).eliminaRecenti();
            QCOMPARE(vede(registro.sessione), u"|VERDI|ROSSI"_s);
        }
    }

    void aListKeepsItsLettersUntilEverybodyHasHis()
    {
        RegistroProva registro;
        const QTemporaryDir provvisoria(Cartelle::temporanea() + u"prova"_s);
        const QString lettera = provvisoria.filePath(u"lettera.pdf"_s);
        scriviFile(lettera, "Gentile collega");
        Coda coda(registro.sessione);
        coda.consegna({{.classe = u"X"_s, .nome = u"ROSSI"_s, .canale = Canale::Email, .documenti = {lettera}}});
        // With the original gone, the file named in FilesAuto can only be a copy that the list
        // made for itself at delivery.
        QFile::remove(lettera);
        const QString sua = coda.righe(u"FilesAuto"_s).at(0).testo(0).trimmed();
        QCOMPARE(QFileInfo(sua).fileName(), u"lettera.pdf"_s);
        QCOMPARE(leggiFile(sua), "Gentile collega");
        // First the list goes, then eliminaFiniti clears the files no list needs any more; the
        // copy is checked after both.
        coda.elimina();
        coda.eliminaFiniti();
        QVERIFY(!QFileInfo::exists(sua));
    }

    void anOlderQueueIsTakenApart()
    {
        RegistroProva registro;
        // In this layout each row carries its own message and no number of a list. The rows with
        // bozza 1 are the ones set aside and those with 0 the current list, so the lists must be
        // worked out from the order and the contents of the rows.
        registro.db.eseguiTutti(
            u"CREATE TABLE coda.tmpMailFax (ID INTEGER PRIMARY KEY AUTOINCREMENT, npc, bozza, TIPO, ds_dest, "
            "\"Data Emissione\", \"Ora Emissione\", Oggetto, Messaggio, \"Testo Copertina\", Copertina DEFAULT 0, "
            "RichiestaConfermaLettura DEFAULT 0, Files, Allegati);"
            "CREATE INDEX coda.tmpMailFax_npc ON tmpMailFax (npc);"
            "INSERT INTO tmpMailFax (npc, bozza, TIPO, ds_dest, \"Data Emissione\", Oggetto, Messaggio, Files) VALUES "
            "('BANCO', 1, 'P', 'a', NULL, NULL, NULL, NULL), ('BANCO', 1, 'E', 'b', '2026-03-01', 'Avviso', 'uno', "
            "'x?'),"
            "('BANCO', 1, 'F', 'c', '2026-03-01', 'Avviso', NULL, 'x?'),"
            "('BANCO', 1, 'E', 'd', '2026-03-01', 'Avviso', 'due', 'x?'), ('BANCO', 1, 'P', 'e', NULL, NULL, NULL, "
            "NULL),"
            "('BANCO', 1, 'E', 'f', NULL, NULL, NULL, NULL), ('BANCO', 0, 'P', 'g', NULL, NULL, NULL, NULL),"
            "('BANCO', 0, 'C', 'h', '2026-03-02', 'Ora', 'tre', ''), ('BANCO', 0, 'E', 'i', NULL, NULL, NULL, NULL),"
            "('ALTRA', 0, 'E', 'z', NULL, NULL, NULL, NULL)"_s);
        // Writes a list as its message, a colon and its names in order. The number 0 stands for
        // the current list.
        const auto contenuto = [&](qint64 elenco) {
            const Coda coda(registro.sessione, Coda::tmpMailFax, elenco);
            QString nomi = coda.messaggio().value().testo(u"Messaggio") + u':';
            for (const Record &riga : coda.righe(u"ds_dest"_s))
                nomi += riga.testo(0);
            return nomi;
        };
        // The current rows stay together, although g and i have no message of their own; they
        // share the one found on h.
        QCOMPARE(contenuto(0), u"tre:ghi");
        QStringList recenti;
        const Condizione sql = Coda(registro.sessione).recenti();
        for (const Record &elenco : registro.db.tutte(sql.testo, sql.valori))
            recenti << contenuto(elenco.lungo(u"ID"));
        // Among the rows set aside, a and c join b, whose message is "uno". A different message on
        // d begins the next list, and e goes along with it. The row f is of type E with no date,
        // subject or message, so it stands alone. The row z belongs to another workstation and
        // appears nowhere.
        QCOMPARE(recenti, (QStringList{u":f"_s, u"due:de"_s, u"uno:abc"_s}));
    }

    void whatAnotherProgramLeftIsTaken()
    {
        RegistroProva registro;
        const QString cartella = QFileInfo(registro.db.percorso()).dir().filePath(u".."_s);
        // Plays a second running program: its own connection to the same register and its own
        // local database, both closed when the work is done. The local database is declared after
        // the connection it was given, so it is closed first.
        const auto altro = [&](const std::function<void(Sessione &)> &lavora) {
            Database db(registro.db.percorso());
            const DatabaseLocale locale(db, RegistroProva::schema(), {cartella, cartella});
            Sessione sessione{.db = db,
                              .schema = registro.sessione.schema,
                              .edizione = registro.sessione.edizione,
                              .collegio = registro.sessione.collegio,
                              .cartelle = registro.sessione.cartelle,
                              .impostazioni = registro.impostazioni,
                              .dialogo = registro.dialogo,
                              .postazione = registro.sessione.postazione};
            lavora(sessione);
        };
        const auto recenti = [](const Sessione &sessione, Coda::Tabella tabella = Coda::tmpMailFax) {
            const Condizione sql = Coda(sessione, tabella).recenti();
            return sessione.db.tutte(sql.testo, sql.valori).size();
        };
        for (const Coda::Tabella tabella : {Coda::tmpMailFax, Coda::tmppf}) {
            altro([&](Sessione &sessione) {
                Coda(sessione, tabella).consegna({{u"C"_s, 1, u"ROSSI"_s, Canale::Email}});
                // As long as the other program is running its list is its own, and the register's
                // session must not see it.
                QCOMPARE(Coda(registro.sessione, tabella).conta(), 0);
            });
            // The other program has closed by now, so its list is taken over. It arrives among the
            // recent ones and not as the current list.
            raccogliPosta(registro.sessione);
            QCOMPARE(recenti(registro.sessione, tabella), 1u);
        }

        // Of an older version, and closed before anybody logged in.
        altro([](Sessione &sessione) {
            sessione.db.eseguiTutti(u"CREATE TABLE coda.tmpMailFax (ID INTEGER PRIMARY KEY AUTOINCREMENT, npc, bozza, "
                                    "TIPO, ds_dest, \"Data Emissione\", \"Ora Emissione\", Oggetto, Messaggio, "
                                    "\"Testo Copertina\", Copertina DEFAULT 0, RichiestaConfermaLettura DEFAULT 0, "
                                    "Files, Allegati);"
                                    "INSERT INTO coda.tmpMailFax (npc, bozza, TIPO, ds_dest) VALUES ('BANCO', 1, 'E', "
                                    "'VERDI')"_s);
        });
        raccogliPosta(registro.sessione);
        // After the first collection a program opened anew finds one recent list. Once it too has
        // closed, the second collection brings the register to two: ROSSI from the loop above and
        // VERDI from the older table.
        altro([&](Sessione &sessione) { QCOMPARE(recenti(sessione), 1u); });
        raccogliPosta(registro.sessione);
        QCOMPARE(recenti(registro.sessione), 2u);

        // Of the older window, from when the register kept its lists.
        registro.db.eseguiTutti(u"INSERT INTO tmppfElenchi (ID, npc, Messaggio) VALUES (7, 'BANCO', 'Venite'), "
                                "(8, 'ALTRA', 'No');"
                                "INSERT INTO tmppf (elenco, TIPO, ds_dest) VALUES (7, 'E', 'NERI'), (8, 'E', 'BLU')"_s);
        // List 7 belongs to this workstation and is moved, which makes two recent lists together
        // with ROSSI's. List 8 is another workstation's and has to stay where it is, so BLU alone
        // remains in the register.
        raccogliPosta(registro.sessione);
        QCOMPARE(recenti(registro.sessione, Coda::tmppf), 2u);
        QCOMPARE(registro.db.valore(u"SELECT group_concat(ds_dest) FROM tmppf JOIN tmppfElenchi E ON E.ID = elenco"_s),
                 u"BLU"_s);
    }

    void onlyTheFirstFaxHasACover()
    {
        RegistroProva registro;
        const ServerProva cartella;
        // Stands in for the fax program: each call adds its arguments as one line to a file beside
        // the script, named after it with .lavori at the end.
        const QString comando = cartella.scrivi(u"fax"_s, u"#!/bin/sh\necho \"$@\" >> \"$0.lavori\"\n"_s);
        // The shell has to read the script as well as the system execute it, so both rights are
        // needed.
        QFile::setPermissions(comando, QFile::ReadOwner | QFile::ExeOwner);
        registro.impostazioni.imposta(Impostazioni::FaxComando, comando);
        clsMsFax fax(registro.sessione);
        QVERIFY(fax.Installato());
        QVERIFY(!fax.EsisteServer(u"127.0.0.1:%1"_s.arg(cartella.porta())));
        fax.NomeServer = u"faxsrv"_s;
        fax.allegati = {u"/a.pdf"_s, u"/b.pdf"_s};
        fax.Soggetto = u"Avviso"_s;
        fax.Destinatario = u"Rossi"_s;
        fax.NumeroFax = u"051123"_s;
        fax.Copertina = true;
        fax.Nota = u"Urgente"_s;
        fax.Spedisci();
        // Two calls of Spedisci with Pulisci between them must give two jobs in all, one for each
        // file, and none twice.
        fax.Pulisci();
        fax.Spedisci();
        // The first job names a cover and its note with -C and -c, and the second has -n in their
        // place. Server, subject and recipient are the same in both, the last as name@number.
        QCOMPARE(Posta::Allegato::daFile(comando + u".lavori"_s).dati,
                 "-i VekMailFax -r Avviso -h faxsrv -C generico -c Urgente -d Rossi@051123 /a.pdf\n"
                 "-i VekMailFax -r Avviso -h faxsrv -n -d Rossi@051123 /b.pdf\n");
    }
};

PROVA(TestSender)
#include "test_sender.moc"
