/*
 * Attaches two files of the running program to the register's connection, one for prints and one
 * for waiting mail. Both carry the same number, which the program holds through a lock file beside
 * the mail file. The constructor finds a free number, opens both files and takes over mail from
 * the older place; the destructor removes the prints, and the mail file too if it is empty.
 * raccogliPosta() uses the same locks to tell abandoned mail files from those in use.
 */
#include "core/local_database.h"

#include "platform/database/database_file.h"
#include "platform/database/schema.h"
#include "platform/database/sqlite_statement.h"

#include <unistd.h>

namespace {

const QString locale = u"locale"_s;
const QString coda = u"coda"_s;
const QString finale = u"-posta.mdb"_s;

// apriPosta() takes an empty answer to mean that nothing is attached under this name.
QString fileDi(Database &db, const QString &nome)
{
    return db.valore(u"SELECT file FROM pragma_database_list WHERE name = ?"_s, nome).toString();
}

void elimina(const QString &file)
{
    // A journal left behind could be taken for that of the next file with the same name. Removing
    // a file that is not there just returns false.
    for (const QString &suo : {u""_s, u"-journal"_s, u"-wal"_s})
        QFile::remove(file + suo);
}

// Nothing while another program has it.
std::unique_ptr<QLockFile> blocca(const QString &file)
{
    auto blocco = std::make_unique<QLockFile>(file + u".lock"_s);
    blocco->setStaleLockTime(0); // only with its program
    if (blocco->tryLock())
        return blocco;
    // LockFailedError means that another program holds the lock. Any other error would come back
    // for every number, and the constructor's loop would never end, so it is thrown.
    if (blocco->error() != QLockFile::LockFailedError)
        throw Errore(u"Impossibile scrivere nella cartella "_s + QDir::toNativeSeparators(QFileInfo(file).path()));
    return nullptr;
}

void creaScelte(Database &db, const Schema &schema)
{
    for (const QString &nome : {u"tmp_rag"_s, u"tmp_prat"_s, u"tmp_simp"_s, u"tmp_morosi"_s})
        db.eseguiTutti(schema.tabella(nome)->sql(u"temp"_s).join(u';'));
}

// Of the file that earlier versions had, only the mail is still of use.
void tieniSoloLaPosta(Database &db)
{
    for (const Record &tabella : db.tutte(u"SELECT name FROM coda.sqlite_master WHERE type = 'table' "
                                          "AND name NOT LIKE 'tmpMailFax%' AND name NOT LIKE 'sqlite_%'"_s))
        db.esegui(u"DROP TABLE coda."_s + identificatore(tabella.testo(0)));
    // DROP only marks pages as free; VACUUM shrinks the file. SQLite refuses it inside a
    // transaction, so none may be open here.
    db.esegui(u"VACUUM coda"_s);
}

} // namespace

DatabaseLocale::DatabaseLocale(Database &db, const Schema &schema, const Cartelle &cartelle) : m_db(db)
{
    // The canonical path gives one name to a register reached through different links. The files
    // become Local, 16 hex digits, then -1.mdb and -1-posta.mdb, or -2 for a second program.
    const QByteArray registro = QFileInfo(db.percorso()).canonicalFilePath().toUtf8();
    const QString nome =
        u"Local"_s + QString::fromLatin1(QCryptographicHash::hash(registro, QCryptographicHash::Sha1).toHex()).left(16)
        + u'-';
    for (int programma = 1; !m_blocco; ++programma) {
        m_stampe = QDir(cartelle.stampe).absoluteFilePath(nome + QString::number(programma) + u".mdb"_s);
        m_posta = QDir(cartelle.posta).absoluteFilePath(nome + QString::number(programma) + finale);
        m_blocco = blocca(m_posta);
    }
    elimina(m_stampe); // of a program that was killed
    db.allega(locale, m_stampe);
    db.eseguiTutti(u"PRAGMA locale.synchronous = OFF"_s);

    // Under the common temporary folder anybody could have taken our name, and put there what he likes.
    const QFileInfo comune(QFileInfo(cartelle.postaDiPrima).path());
    // Older mail is taken over only while m_posta does not exist, so the copy never meets mail
    // already waiting there.
    const std::unique_ptr<QLockFile> diPrima =
        !QFileInfo::exists(m_posta) && QFileInfo::exists(cartelle.postaDiPrima) && comune.ownerId() == ::getuid()
            ? blocca(cartelle.postaDiPrima)
            : nullptr;
    if (diPrima)
        FileDatabase::copia(cartelle.postaDiPrima, m_posta); // with what a killed program left in its journal
    apriPosta();
    if (diPrima) {
        tieniSoloLaPosta(db);
        elimina(cartelle.postaDiPrima);
    }
    creaScelte(db, schema);
}

void DatabaseLocale::apriPosta()
{
    try {
        m_db.allega(coda, m_posta);
        // One program has it, so this journal needs no memory that others share; and it leaves the register's
        // transactions alone, which would wait for a second file's at every commit.
        m_db.eseguiTutti(u"PRAGMA coda.locking_mode = EXCLUSIVE; PRAGMA coda.journal_mode = WAL"_s);
        // Finds damage that attaching did not run into, and sends it to the same handler.
        if (m_db.valore(u"PRAGMA coda.quick_check(1)"_s) != u"ok"_s)
            throw DatabaseDanneggiato(m_posta);
    } catch (const DatabaseDanneggiato &) {
        // The flag also ends the recursion: a second failure, on a file just made anew, is thrown.
        if (m_postaPerduta)
            throw Errore(u"Impossibile usare il file "_s + QDir::toNativeSeparators(m_posta));
        qWarning("La posta in attesa era danneggiata: %s", qPrintable(m_posta));
        m_postaPerduta = true;
        // Attaching may itself have failed, and then there is nothing to detach.
        if (!fileDi(m_db, coda).isEmpty())
            m_db.stacca(coda);
        elimina(m_posta);
        apriPosta();
    }
}

DatabaseLocale::~DatabaseLocale()
{
    elimina(m_stampe);
    try {
        // Asked before detaching, and the table first, since the second query would fail without
        // it. The lock is a member and outlasts this body.
        const bool vuota = !m_db.esiste(u"SELECT 1 FROM coda.sqlite_master WHERE name = 'tmpMailFax'"_s)
                           || !m_db.esiste(u"SELECT 1 FROM coda.tmpMailFax"_s);
        m_db.stacca(coda);
        if (vuota)
            elimina(m_posta);
    } catch (const std::exception &errore) {
        qWarning("La posta in attesa resta com'è: %s", errore.what());
    }
}

QString DatabaseLocale::percorso(Database &db)
{
    return fileDi(db, locale);
}

void DatabaseLocale::raccogliPosta(Database &db, const std::function<bool()> &prendi)
{
    const QFileInfo nostra(fileDi(db, coda));
    const QString comune = nostra.fileName().section(u'-', 0, 0);
    for (const QFileInfo &altra : nostra.dir().entryInfoList({comune + u'*' + finale}, QDir::Files)) {
        // Our own file is in the list too, but its lock is taken already, so it is skipped like
        // those of other running programs.
        const std::unique_ptr<QLockFile> blocco = blocca(altra.filePath());
        if (!blocco)
            continue;
        db.allega(u"lasciata"_s, altra.filePath());
        // Runs at the end of each round, even when prendi() throws, so the name is free for the
        // next file. The lock, declared earlier, is released after it.
        const auto stacca = qScopeGuard([&db] { db.stacca(u"lasciata"_s); });
        if (prendi())
            elimina(altra.filePath());
    }
}
