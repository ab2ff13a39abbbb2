/*
 * Drives the maintenance window of the register: backup, restore, compacting and repair, on a copy
 * in a temporary folder. Each test spoils something first (pages of the file, the room on the
 * disk, the user's patience, another program's hold on it) and then looks at the messages, at the
 * files left in the folder and at the register itself. A failed or stopped operation must leave
 * the register byte for byte as it was and no half-made copy beside it.
 */
#include "platform/database/database_file.h"
#include "programs/corvessa/utility_window.h"
#include "support/driver.h"
#include "support/full_disk.h"
#include "support/impatient_user.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "support/test_signer.h"

// Whatever the utility does or fails to do, the register is whole afterwards.
class TestCorvessa : public QObject
{
    Q_OBJECT

private slots:
    void backupERipristino();
    void numeriPersi();
    void elenco();
    void altroFile();
    void apertoAltrove();
    void compatta();
    void ripara();
    void discoPieno();
    void fermato();
};

namespace {

// An office of its own for each test: a folder, a register with one member in it, and a scripted
// user.
struct Ufficio
{
    Ufficio()
    {
        RegistroProva nuovo;
        nuovo.iscritto(u"ROSSI"_s, u"ANNA"_s);
        // VACUUM INTO writes a complete, separate file, so the register it came from can go at the
        // end of this constructor.
        Database(nuovo.db.percorso()).esegui(u"VACUUM INTO ?"_s, database);
        dialogo.impostaAdesso({{2024, 3, 4}, {9, 5, 2}}); // an operation waits a second
    }
    DatiUtilita dati() const
    {
        return DatiUtilita::GetCommandLine({database, cartella.path(), u"Tessavorne"_s, u"PC01"_s});
    }
    // Counting the names makes SQLite read that column, while COUNT(*) could be answered from a
    // smaller index and miss a damaged table.
    int iscritti() const { return Database(database).valore(u"SELECT COUNT(ds_nome) FROM ragioniere"_s).toInt(); }
    QString premi(const char16_t *comando) // returns what the user is told
    {
        // A new window for each press, so that nothing carries over from one command to the next
        // except the files and the dialogue.
        frmCorvessa finestra(dati(), dialogo);
        Pilota(&finestra).premi(comando);
        return dialogo.detti().join(u'|');
    }
    void distruggi(const QString &oggetto) const // its first page; without a name the file's
    {
        // A null name matches no row, and COALESCE falls back to page 1, where the file's header
        // is.
        const Record posto = *Database(database).primaRiga(
            u"SELECT COALESCE((SELECT rootpage FROM sqlite_master WHERE name = ?), 1), page_size FROM pragma_page_size"_s,
            oggetto);
        const qint64 lunga = posto.lungo(1);
        // Pages are numbered from 1: with 4096-byte pages, root page 5 covers the bytes from 16384
        // to 20479. As many bytes go in as come out, so the pages that follow keep their place.
        scriviFile(database, leggiFile(database).replace((posto.lungo(0) - 1) * lunga, lunga, QByteArray(lunga, 'x')));
    }

    // The order of these members matters: database is built from cartella, so the folder must be
    // declared first.
    const QTemporaryDir cartella;
    const QString database = cartella.filePath(u"Kestrova.mdb"_s);
    DialogoProva dialogo;
};

} // namespace

void TestCorvessa::backupERipristino()
{
    Ufficio ufficio;
    const QString programma = ufficio.cartella.filePath(u"TESSAVORNE"_s);
    // When run, the script leaves TESSAVORNE.avviato beside itself, and the end of the test waits
    // for that file.
    scriviFile(programma, "#!/bin/sh\ntouch \"$0.avviato\"\n");
    QFile::setPermissions(programma, QFile::ReadOwner | QFile::ExeOwner);
    const ApplicazioneProva applicazione(u"TESSAVORNE"_s, ufficio.database, programma);
    frmCorvessa finestra(ufficio.dati(), ufficio.dialogo);
    Pilota pilota(&finestra);
    // There is no backup in the folder yet, hence nothing that this button could restore.
    QVERIFY(!pilota.attivo(u"cmdAvvia"));
    pilota.premi(u"cmdViewLog");
    pilota.premi(u"cmdBackup");
    QCOMPARE(ufficio.dialogo.detti(),
             (QStringList{u"File di log non trovato!"_s, u"Backup del database creato correttamente!"_s}));
    // The clock was set to 09:05:02 and the operation waited a second, so the name ends in 090503.
    // In front come the workstation and the program's name in capitals.
    QVERIFY(QFileInfo::exists(ufficio.cartella.filePath(u"PC01TESSAVORNEBACKUP20240304090503.mdb"_s)));
    QCOMPARE(pilota.trova<QListWidget>(u"lst1")->currentItem()->text(),
             u"Backup creato il 04/03/2024 alle ore 09:05:03 (PC01)"_s);
    QVERIFY(
        leggiFile(ufficio.dati().log1()).startsWith("\r\n\r\n04/03/2024 09:05:03\r\n\r\n\r\n- Inizio creazione copia"));

    ufficio.distruggi({});
    // A journal belongs to the content it was written for. Left beside the restored file, SQLite
    // could try to roll it back into it, so the restore has to remove it.
    scriviFile(ufficio.database + u"-journal"_s, "vecchio");
    ufficio.dialogo.rispondi(Risposta::No);
    pilota.premi(u"cmdAvvia");
    // The answer No must change nothing, so the register is still the broken one.
    QVERIFY(!FileDatabase::apribile(ufficio.database));
    ufficio.dialogo.rispondi(Risposta::Si);
    pilota.premi(u"cmdAvvia");
    QCOMPARE(ufficio.dialogo.detti().back(), u"Ripristino del database di backup effettuato correttamente!"_s);
    QVERIFY(!QFileInfo::exists(ufficio.database + u"-journal"_s));
    QCOMPARE(ufficio.iscritti(), 1);
    // Before overwriting it, the restore put the damaged register aside as a backup one second
    // later than the first. It begins with the x's written by distruggi, so even an unreadable
    // file is kept.
    QVERIFY(leggiFile(ufficio.cartella.filePath(u"PC01TESSAVORNEBACKUP20240304090504.mdb"_s)).startsWith("xxx"));

    // Has to be set up before the press, which is what opens the log window.
    pilota.quandoSiApre(u"frmLog",
                        [](Pilota &log) { QVERIFY(log.testo(u"txtLog").contains(u"avvenuto senza errori")); });
    pilota.premi(u"cmdViewLog");
    pilota.premi(u"cmdAnnulla");
    // Closing the window starts the office program in a process of its own, hence the polling for
    // up to a minute.
    QTRY_VERIFY_WITH_TIMEOUT(QFileInfo::exists(programma + u".avviato"_s), 60000);
}

// A restore takes the register back in time, but numbers given out since the backup are already in
// use elsewhere. This follows how the restored register remembers them, so that they are not given
// out twice.
void TestCorvessa::numeriPersi()
{
    const Ufficio ufficio;
    // Takes one protocol number and adds one row of dues, whose key SQLite assigns and records in
    // sqlite_sequence.
    const auto registra = [&ufficio](int numero) {
        Database(ufficio.database)
            .esegui(u"INSERT INTO prot_registrazione (anno, mese, id_prot, tipo) VALUES (2024, 0, ?, 'OUT')"_s, numero);
        Database(ufficio.database)
            .esegui(u"INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp) VALUES ('C', 1, '2026')"_s);
    };
    const auto ripristina = [&ufficio](const QString &backup) {
        const DatiUtilita dati = ufficio.dati();
        QVERIFY(Manutenzione(dati, ufficio.dialogo).RipristinaBackup(backup));
    };
    // Protocol numbers, then the last key of the dues.
    const auto persi = [&ufficio] {
        // The text is built from the names in VekGenerali: ProtocolloRipristino has 20 letters and
        // a separator follows, so the rest starts at 22. Known numbers come first, those without a
        // value after them.
        return Database(ufficio.database)
            .valore(u"SELECT group_concat(substr(Nome, 22) || '=' || COALESCE(Valore, '')) || ' ' || COALESCE((SELECT "
                    "seq FROM sqlite_sequence WHERE name = 'quote_dovute'), 0) FROM (SELECT * FROM VekGenerali "
                    "WHERE Nome LIKE 'ProtocolloRipristino%' ORDER BY Valore IS NULL, Nome)"_s)
            .toString();
    };
    const QString vuoto = ufficio.cartella.filePath(u"vuoto.mdb"_s);
    const QString conUno = ufficio.cartella.filePath(u"conUno.mdb"_s);
    QFile::copy(ufficio.database, vuoto);
    registra(1);
    QFile::copy(ufficio.database, conUno);
    registra(2);
    registra(3);
    ripristina(vuoto);
    // Numbers 1 to 3 were given out after the empty copy was made. The highest is noted, and the
    // key sequence stays at 3 instead of returning to 0.
    QCOMPARE(persi(), u"2024/0/OUT=3 3"_s);
    // This backup knows number 1 alone, yet the 3 noted by the first restore must be carried over
    // into it.
    ripristina(conUno); // the first restore's are still on their letters
    QCOMPARE(persi(), u"2024/0/OUT=3 3"_s);
    ufficio.distruggi({});
    // From a destroyed register the numbers cannot be read. For this year and the one before, each
    // of the three types is then marked with a question mark and no value, and the key jumps a
    // million past the backup's: 0 + 1000000.
    ripristina(vuoto);
    const QString ignoti = u"2023/0/IN?=,2023/0/INT?=,2023/0/OUT?=,2024/0/IN?=,2024/0/INT?=,2024/0/OUT?="_s;
    QCOMPARE(persi(), ignoti + u" 1000000"_s);
    registra(1);
    ripristina(vuoto); // what nobody knew then is no better known now
    // The new OUT 1 is known and is listed, but the six question marks stay. The row just added
    // had key 1000001, which is kept.
    QCOMPARE(persi(), u"2024/0/OUT=1,"_s + ignoti + u" 1000001"_s);
    QFile::remove(ufficio.database); // nor does anybody know them without one
    ripristina(conUno);
    // With the file gone, OUT=1 is lost too. The backup's own last key was 1, so the jump gives 1
    // + 1000000.
    QCOMPARE(persi(), ignoti + u" 1000001"_s);
}

void TestCorvessa::elenco()
{
    const Ufficio ufficio;
    // The six are whole copies of the register, so the name alone decides: month 13, a time stamp
    // cut short and one ending in a letter are not listed.
    for (const QString &nome : u"PC01TESSAVORNEBACKUP20230101000000 PC01TESSAVORNEBACKUP20240101000000 "
                               "PC02PROTOCOLLOBACKUP20230601000000 PC01TESSAVORNEBACKUP20241301000000 "
                               "PC01TESSAVORNEBACKUP2024 PC01TESSAVORNEBACKUP2024010100000x"_s.split(u' '))
        QFile::copy(ufficio.database, ufficio.cartella.filePath(nome + u".mdb"_s));
    // By its name this would be the newest, but an empty file is no register.
    scriviFile(ufficio.cartella.filePath(u"PC01TESSAVORNEBACKUP20250101000000.mdb"_s), {});
    const QString altrui = ufficio.cartella.filePath(u"PC01TESSAVORNEBACKUP20220101000000.mdb"_s);
    QFile::copy(ufficio.database, altrui);
    // The name fits, but the content says that it belongs to another program.
    Database(altrui).esegui(u"UPDATE VekGenerali SET Valore = 'falcorin' WHERE Nome = 'AppName'"_s);
    const QString senzaNome = ufficio.cartella.filePath(u"Backup20210101000000.mdb"_s); // made by an update
    QFile::copy(ufficio.database, senzaNome);
    Database(senzaNome).esegui(u"DELETE FROM VekGenerali WHERE Nome = 'AppName'"_s);
    QStringList elenco;
    for (const Backup &backup : elencoBackup(ufficio.dati()))
        elenco << backup.momento.toString(u"yyyyMM"_s) + backup.postazione;
    // Newest first. The copy without a workstation in its name, and without AppName inside, is
    // still accepted and gets a description instead.
    QCOMPARE(elenco,
             QStringList({u"202401PC01"_s, u"202306PC02"_s, u"202301PC01"_s, u"202101prima di un aggiornamento"_s}));
    QVERIFY(!DatiUtilita::GetCommandLine({}).completi());
}

// From another folder, under any name; but nothing else than this register.
void TestCorvessa::altroFile()
{
    Ufficio ufficio;
    const QTemporaryDir chiavetta;
    const QString copia = chiavetta.filePath(u"ieri"_s), posta = chiavetta.filePath(u"posta.mdb"_s);
    QFile::copy(ufficio.database, copia);
    Database(posta, Database::CreaSeManca).esegui(u"CREATE TABLE Invio (IdInvio INTEGER)"_s);
    // Emptied here, so that the count of 1 below can only come from the restored copy.
    Database(ufficio.database).esegui(u"DELETE FROM ragioniere"_s);
    // A database with other tables is turned down, and so is the register itself, which would be
    // restored over itself.
    for (const QString &file : {posta, ufficio.database}) {
        ufficio.dialogo.scrivi(file);
        QVERIFY(ufficio.premi(u"cmdAltroFile").contains(u"non è una copia di questo registro"));
    }
    const auto ripristina = [&](std::initializer_list<Risposta> risposte) {
        ufficio.dialogo.scrivi(copia);
        for (const Risposta risposta : risposte)
            ufficio.dialogo.rispondi(risposta);
        return ufficio.premi(u"cmdAltroFile");
    };
    QVERIFY(ripristina({Risposta::Si}).endsWith(u"effettuato correttamente!"));
    QCOMPARE(ufficio.iscritti(), 1);
    // The copy now names another town. That brings one more question, which shows the town: one No
    // is enough to stop, while going on takes two answers of Yes.
    Database(copia).esegui(u"UPDATE collegio_provinciale SET ds_citta = 'ALTROVE'"_s);
    QVERIFY(ripristina({Risposta::No}).contains(u"ALTROVE"));
    QVERIFY(ripristina({Risposta::Si, Risposta::Si}).endsWith(u"effettuato correttamente!"));
}

void TestCorvessa::apertoAltrove()
{
    Ufficio ufficio;
    Database db(ufficio.database);
    // Held until the end of the test, so that the three commands find the register in use. It is
    // declared after db and therefore released before it.
    const UsoCondiviso altro(db);
    for (const char16_t *comando : {u"cmdBackup", u"cmdCompatta", u"cmdRipristina"})
        QCOMPARE(ufficio.premi(comando),
                 u"Il database è aperto dal programma %1 sulla macchina %2. Riprovare quando sarà chiuso"_s.arg(
                     QCoreApplication::applicationName(), QSysInfo::machineHostName()));
}

void TestCorvessa::compatta()
{
    Ufficio ufficio;
    // Deleted rows leave free pages inside the file, so its size is taken after this and only
    // compacting can reduce it.
    Database(ufficio.database).esegui(u"DELETE FROM italia_comuni"_s);
    const qint64 prima = QFileInfo(ufficio.database).size();
    // The two names differ in a blank and in the digits. The first looks like what a broken-off
    // compacting leaves and must be removed, the second is a file of the office and must stay.
    const QString interrotta = ufficio.cartella.filePath(u"PC01_Tessavorne2024229175.mdb"_s);
    const QString dellUfficio = ufficio.cartella.filePath(u"PC01_Tessavorne 2023.mdb"_s);
    for (const QString &file : {interrotta, dellUfficio})
        scriviFile(file, {});
    QCOMPARE(ufficio.premi(u"cmdCompatta"), u"Compattazione eseguita correttamente!"_s);
    QVERIFY(QFileInfo(ufficio.database).size() < prima);
    QVERIFY(!QFileInfo::exists(interrotta) && QFileInfo::exists(dellUfficio));
    QCOMPARE(ufficio.iscritti(), 1);
}

void TestCorvessa::ripara()
{
    Ufficio ufficio;
    // Neither loss is fatal: a table of municipalities and an index that SQLite made by itself.
    // The repair must give back a sound file with the member still in it.
    ufficio.distruggi(u"italia_comuni_istat"_s);
    ufficio.distruggi(u"sqlite_autoindex_VekGenerali_1"_s);
    QCOMPARE(ufficio.premi(u"cmdRipristina"), u"Ripristino del database effettuato correttamente!"_s);
    QVERIFY(FileDatabase::integro(ufficio.database));
    QCOMPARE(ufficio.iscritti(), 1);

    // The members cannot be made up again. The repair must own up to its failure and leave even
    // the damaged file untouched, as it may be the best one there is.
    ufficio.distruggi(u"ragioniere"_s);
    const QByteArray danneggiato = leggiFile(ufficio.database);
    QCOMPARE(ufficio.premi(u"cmdRipristina"), u"Si è verificato un errore durante il ripristino del database"_s);
    QVERIFY(leggiFile(ufficio.database) == danneggiato);
}

void TestCorvessa::discoPieno()
{
    Ufficio ufficio;
    // Made while there is still room, so that cmdAvvia has a backup to restore.
    ufficio.premi(u"cmdBackup");
    const QByteArray prima = leggiFile(ufficio.database);
    const QStringList file = QDir(ufficio.cartella.path()).entryList({u"*.mdb*"_s});
    {
        // Half the register's size, so that a whole copy fails midway. The limit ends with this
        // block, before the files are compared.
        const DiscoPieno pieno{rlim_t(prima.size() / 2)};
        QVERIFY(ufficio.premi(u"cmdBackup").contains(u"errore durante la copia"));
        QVERIFY(ufficio.premi(u"cmdCompatta").contains(u"errore durante la compattazione"));
        ufficio.dialogo.rispondi(Risposta::Si);
        QVERIFY(ufficio.premi(u"cmdAvvia").endsWith(u"non effettuato!"));
    }
    QVERIFY(leggiFile(ufficio.database) == prima);
    // The pattern also catches what SQLite puts beside a database, such as a journal, so no
    // remains of the three attempts can hide.
    QCOMPARE(QDir(ufficio.cartella.path()).entryList({u"*.mdb*"_s}), file);
}

void TestCorvessa::fermato()
{
    Ufficio ufficio;
    ufficio.premi(u"cmdBackup");
    const QByteArray prima = leggiFile(ufficio.database);
    const QStringList file = QDir(ufficio.cartella.path()).entryList({u"*.mdb*"_s});
    const UtenteImpaziente utente;
    for (const char16_t *comando : {u"cmdBackup", u"cmdCompatta", u"cmdRipristina"})
        QCOMPARE(ufficio.premi(comando), u"Operazione interrotta."_s);
    ufficio.dialogo.rispondi(Risposta::Si);
    // The messages are joined by a bar: first the question whether to restore, then the notice
    // that it was stopped.
    QVERIFY(ufficio.premi(u"cmdAvvia").endsWith(u"?|Operazione interrotta."));
    QVERIFY(leggiFile(ufficio.database) == prima);
    QCOMPARE(QDir(ufficio.cartella.path()).entryList({u"*.mdb*"_s}), file);
    // Four operations were stopped, but this log receives the notice of two.
    QCOMPARE(leggiFile(ufficio.dati().log2()).count("Operazione interrotta."), 2);
}

PROVA(TestCorvessa)
#include "test_corvessa.moc"
