/*
 * Checks, copies, compacts, rebuilds and replaces whole SQLite files. Whatever is to take a
 * database's place is first completed under another name; sostituisci() then moves it in, while a
 * Fermo keeps writers off the old file where it could be locked. Engine work that may take long
 * runs through interrompibile(), which reports a stop as Interrotto. Damage does not end
 * everything: copia() falls back on copying the bytes, and a Fermo goes on without a lock, so that
 * a broken database can still be saved or replaced.
 */
#include "platform/database/database_file.h"

#include "platform/database/database.h"
#include "platform/database/file_owner.h"
#include "platform/database/reading.h"
#include "platform/database/sqlite_statement.h"
#include "platform/values/file_copy.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"

#include <QStorageInfo>

#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

// Opening plays a journal back.
void assesta(const QString &percorso)
{
    // Only damage is passed over here; any other error, such as a file in use, reaches the caller.
    try {
        const Database db(percorso);
    } catch (const DatabaseDanneggiato &errore) {
        qWarning("Il database viene preso com'è: %s", errore.what());
    }
}

// In place of the connection's own watch, which knows one statement at a time. Without a work nothing stops them: the
// way back after a failed update must reach its end.
void interrompibile(Database &db, LavoroLungo *lavoro, const std::function<void()> &istruzioni)
{
    constexpr int passiDelMotore = 10000;
    bool fermato = false;
    // Once true it stays true, which lets the code below tell a stop from a real error. The engine
    // holds a bare pointer to this function, so the handler must be gone before it is: togli,
    // declared later, is destroyed earlier.
    std::function<bool()> ferma = [&] { return fermato = fermato || (lavoro && !lavoro->prosegue()); };
    const auto chiedi = [](void *suo) { return int((*static_cast<decltype(ferma) *>(suo))()); };
    sqlite3_progress_handler(db.maniglia(), passiDelMotore, chiedi, &ferma);
    const auto togli = qScopeGuard([&db] { sqlite3_progress_handler(db.maniglia(), 0, nullptr, nullptr); });
    try {
        istruzioni();
    } catch (const ErroreDatabase &) {
        // After a stop the engine's error is only its consequence, and Interrotto takes its place.
        if (!fermato)
            throw;
    }
    // Also reached when the statements ended without an error although a stop had been asked for.
    if (fermato)
        throw Interrotto();
}

// For as long as it isn't finished. On a full disk its journal stays too.
auto togliRiscritto(const QString &percorso)
{
    // The guard outlives this call and so keeps its own copy of the path.
    return qScopeGuard([percorso] {
        QFile::remove(percorso);
        QFile::remove(percorso + u"-journal"_s);
    });
}

void ricopia(Database &nuovo)
{
    // Tables come first, each filled as soon as it is made. Triggers follow later and so don't
    // fire for the copied rows, and indexes are built anew from them. The engine makes its own
    // "sqlite_" objects itself.
    for (const Record &oggetto : nuovo.tutte(u"SELECT type, name, sql FROM vecchio.sqlite_master WHERE name NOT GLOB "
                                             "'sqlite_*' ORDER BY type <> 'table', rowid"_s)) {
        nuovo.esegui(oggetto.testo(u"sql"));
        if (oggetto.testo(u"type") != u"table")
            continue;
        // Without the condition the engine would copy the damaged pages of the key's index as they are.
        nuovo.esegui(u"INSERT INTO main.%1 SELECT * FROM vecchio.%1 NOT INDEXED WHERE 1"_s.arg(
            identificatore(oggetto.testo(u"name"))));
    }
    // This table exists only where a key uses AUTOINCREMENT. The copying has set each counter to
    // the highest key still present: if that is 7 but 9 was once given, the old counter must come
    // back, or 8 and 9 would be given again.
    if (nuovo.esiste(u"SELECT 1 FROM main.sqlite_master WHERE name = 'sqlite_sequence'"_s)) {
        nuovo.esegui(u"DELETE FROM main.sqlite_sequence"_s);
        nuovo.esegui(u"INSERT INTO main.sqlite_sequence SELECT * FROM vecchio.sqlite_sequence"_s);
    }
}

// Through the engine's own file: closing a second one would take this program's locks off the database.
void leggiInBlocchi(Database &db, QFile &copia, LavoroLungo *lavoro)
{
    Lettura::sospendi(db.maniglia()); // the caller's may end at any moment, and the copy must be of one
    auto libera = qScopeGuard([&db] { sqlite3_exec(db.maniglia(), "COMMIT", nullptr, nullptr, nullptr); });
    // A transaction that the caller has open serves as well, and is left for him to end. Otherwise
    // a plain BEGIN locks nothing yet: the read after it takes the shared lock, which holds until
    // the COMMIT.
    if (db.inTransazione())
        libera.dismiss();
    else
        eseguiSqlite(db.maniglia(), "BEGIN");
    eseguiSqlite(db.maniglia(), "SELECT 1 FROM sqlite_master"); // nobody writes into it from here on
    sqlite3_file *file = nullptr;
    sqlite3_int64 lunghezza = 0;
    // The file belongs to the engine, so it is not closed here.
    sqlite3_file_control(db.maniglia(), "main", SQLITE_FCNTL_FILE_POINTER, &file);
    if (file->pMethods->xFileSize(file, &lunghezza) != SQLITE_OK)
        throw Errore(u"Impossibile leggere il database %1."_s.arg(QDir::toNativeSeparators(db.percorso())));
    QByteArray blocco(1024 * 1024, Qt::Uninitialized);
    for (sqlite3_int64 letti = 0; letti < lunghezza; letti += blocco.size()) {
        // The last block shrinks to what is left, as a read past the end would count as an error:
        // 2.5 MB are read as 1, 1 and 0.5.
        blocco.truncate(std::min(blocco.size(), qsizetype(lunghezza - letti)));
        if (file->pMethods->xRead(file, blocco.data(), int(blocco.size()), letti) != SQLITE_OK)
            throw Errore(u"Impossibile leggere il database %1."_s.arg(QDir::toNativeSeparators(db.percorso())));
        if (copia.write(blocco) != blocco.size())
            throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(QDir::toNativeSeparators(copia.fileName()),
                                                                      qt_error_string()));
        if (lavoro)
            lavoro->vaiA();
    }
}

} // namespace

FileDatabase::Fermo::Fermo(const QString &percorso) : m_percorso(percorso)
{
    // Without a file there is nothing to lock, and sostituisci() accepts a Fermo in this state.
    if (!QFileInfo(percorso).isFile())
        return;
    try {
        m_db = std::make_unique<Database>(percorso);
        m_scrittura = std::make_unique<Transazione>(*m_db);
    } catch (const DatabaseDanneggiato &errore) {
        qWarning("Il database non si lascia bloccare: %s", errore.what());
    }
}

FileDatabase::Fermo::~Fermo() = default;

void FileDatabase::Fermo::finisci()
{
    // The transaction refers to the connection and must go first. It was never confirmed, so it is
    // rolled back. A second call finds both gone and does nothing.
    m_scrittura.reset();
    m_db.reset();
}

bool FileDatabase::apribile(const QString &percorso)
{
    try {
        // Also false for a missing file and for a database without a single table.
        return Database(percorso, Database::SolaLettura).esiste(u"SELECT 1 FROM sqlite_master"_s);
    } catch (const ErroreDatabase &) {
        return false;
    }
}

bool FileDatabase::integro(const QString &percorso, LavoroLungo *lavoro)
{
    try {
        Database db(percorso);
        bool sano = false;
        interrompibile(db, lavoro, [&] {
            // An empty file would pass the engine's check, so there must be at least one object
            // too. The check ends at the first error it finds.
            sano = db.esiste(u"SELECT 1 FROM sqlite_master"_s) && db.valore(u"PRAGMA integrity_check(1)"_s) == u"ok"_s;
        });
        return sano;
    } catch (const DatabaseDanneggiato &) {
        return false;
    }
}

void FileDatabase::copia(const QString &percorso, const QString &destinazione, LavoroLungo *lavoro)
{
    try {
        Database db(percorso);
        copiaInUso(db, destinazione, lavoro);
    } catch (const DatabaseDanneggiato &errore) {
        qWarning("Il database viene preso com'è: %s", errore.what());
        copiaFile(percorso, destinazione, lavoro);
    }
}

void FileDatabase::compatta(const QString &percorso, const QString &destinazione, LavoroLungo *lavoro)
{
    // Declared before the connection, so that on failure the file is removed after it has closed.
    // Whatever lies at the destination is then deleted: it must be a name that holds nothing of
    // value.
    auto incompiuto = togliRiscritto(destinazione);
    Database db(percorso);
    interrompibile(db, lavoro, [&] { db.esegui(u"VACUUM INTO ?"_s, destinazione); });
    incompiuto.dismiss();
}

void FileDatabase::ricostruisci(const QString &percorso, const QString &destinazione, LavoroLungo *lavoro)
{
    auto incompiuto = togliRiscritto(destinazione);
    Database nuovo(destinazione, Database::CreaSeManca);
    // The engine ignores this inside a transaction, so it comes before. With the checks on, a
    // table could not be filled ahead of the one it refers to.
    nuovo.esegui(u"PRAGMA foreign_keys = OFF"_s);
    Transazione transazione(nuovo);
    nuovo.allega(u"vecchio"_s, percorso); // only now: who is locking it is we, and it is only read
    interrompibile(nuovo, lavoro, [&nuovo] { ricopia(nuovo); });
    transazione.conferma();
    incompiuto.dismiss();
}

void FileDatabase::sostituisci(Fermo &database, const QString &pronto)
{
    const QString &percorso = database.percorso();
    const QFileInfo vecchio(percorso);
    // A journal of the old file would be played back into the new one.
    const QString giornale = (vecchio.exists() ? vecchio.canonicalFilePath() : percorso) + u"-journal"_s;
    // An old file that is still there first gets its journal back, and so is whole if the exchange
    // fails. What remains after that, beside a damaged or missing file, is deleted.
    if (vecchio.exists() && QFileInfo::exists(giornale))
        assesta(percorso);
    if (QFileInfo::exists(giornale))
        eliminaFile(giornale);
    stessiPermessi(pronto, percorso);
    // Such a server takes an open file away, but puts no other in its place.
    if (QStringList{u"cifs"_s, u"smb3"_s}.contains(QString::fromLatin1(QStorageInfo(vecchio.path()).fileSystemType())))
        database.finisci();
    // Elsewhere the lock is still held at this point, so nobody writes into the old file while it
    // is being replaced.
    mettiAlPosto(pronto, percorso);
    database.finisci();
}

void FileDatabase::ripristina(Fermo &database, const QString &backup, LavoroLungo *lavoro,
                              const std::function<void(Database &)> &annota)
{
    // All the work is done on this copy: until sostituisci() the database stays as it was, and the
    // backup is only read.
    const QString pronto = database.percorso() + u".ripristino"_s;
    const auto pulisci = qScopeGuard([&pronto] { QFile::remove(pronto); });
    copiaFile(backup, pronto, lavoro);
    if (!integro(pronto, lavoro))
        throw DatabaseDanneggiato(u"Il file %1 è danneggiato."_s.arg(QDir::toNativeSeparators(backup)));
    if (annota) {
        // The block closes this connection before the file is moved.
        Database nuovo(pronto);
        annota(nuovo);
    }
    sostituisci(database, pronto);
}

void FileDatabase::copiaInUso(Database &db, const QString &destinazione, LavoroLungo *lavoro)
{
    // The destination gets its name only when the copy is complete; a failure before that leaves
    // what was there. Until then only the owner may read the copy.
    QFile copia(destinazione + u".nuovo"_s);
    const auto pulisci = qScopeGuard([&copia] { copia.remove(); });
    if (!copia.open(QIODevice::WriteOnly | QIODevice::Unbuffered, QFile::ReadOwner | QFile::WriteOwner))
        throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(QDir::toNativeSeparators(copia.fileName()),
                                                                  copia.errorString()));
    leggiInBlocchi(db, copia, lavoro);
    copia.close();
    stessiPermessi(copia.fileName(), db.percorso());
    mettiAlPosto(copia.fileName(), destinazione);
}
