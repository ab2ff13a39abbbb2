/*
 * Reads, writes, creates and deletes whole files, and reports failures as an Errore with an
 * Italian text that names the path. What is written goes to a temporary file, reaches the disk
 * through portaSulDisco and only then takes its final name. componiFile collects its pieces in
 * memory and hands them to scriviFile, which first asks rifiutaDatabaseAperto whether the target
 * is a database that this process holds open.
 */
#include "platform/values/files.h"

#include "platform/values/error.h"

#include <QBuffer>

#include <sys/stat.h>
#include <unistd.h>

namespace {

const QByteArray firmaDatabase = "SQLite format 3";

[[noreturn]] void impossibile(const QString &azione, const QString &percorso, const QString &motivo)
{
    throw Errore(u"Impossibile %1 il file %2: %3"_s.arg(azione, QDir::toNativeSeparators(percorso), motivo));
}

// What is still in memory, and what a share has only taken note of. Not every file can be synchronised.
void portaSulDisco(QFileDevice &file, const QString &percorso)
{
    if (!file.flush())
        impossibile(u"scrivere"_s, percorso, file.errorString());
    if (::fsync(file.handle()) != 0 && errno != EINVAL && errno != ENOTSUP)
        impossibile(u"scrivere"_s, percorso, qt_error_string());
}

} // namespace

QByteArray leggiFile(const QString &percorso)
{
    QFile file(percorso);
    const QByteArray contenuto = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    // readAll gives back what it got before an error, so the error is asked for afterwards. An
    // empty file is none.
    if (file.error() != QFile::NoError || !file.isOpen())
        impossibile(u"leggere"_s, percorso, file.errorString());
    return contenuto;
}

QString cartellaDocumenti()
{
    const QString documenti = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    return QDir(documenti).exists() ? documenti : QDir::homePath();
}

QString percorsoDigitato(const QString &nome)
{
    // absoluteFilePath leaves an absolute path as it is; only a relative name lands in the
    // documents.
    return nome.trimmed().isEmpty() ? QString() : QDir(cartellaDocumenti()).absoluteFilePath(nome.trimmed());
}

void rifiutaDatabaseAperto(const QString &percorso)
{
    struct stat meta;
    // Device and inode tell the file under any name, since stat follows links. A path without a
    // file has nothing to protect.
    if (::stat(QFile::encodeName(percorso).constData(), &meta) != 0)
        return;
    // Read through the descriptor that is open already: closing a second one would drop the engine's locks.
    for (const QString &numero : QDir(u"/proc/self/fd"_s).entryList(QDir::Files | QDir::System)) {
        struct stat aperto;
        char inizio[16]{};
        // pread leaves the offset of the engine's descriptor where it was. It takes at most 15
        // bytes, so the zeroed last one ends the text for the comparison.
        if (::fstat(numero.toInt(), &aperto) == 0 && aperto.st_dev == meta.st_dev && aperto.st_ino == meta.st_ino
            && ::pread(numero.toInt(), inizio, sizeof inizio - 1, 0) > 0 && inizio == firmaDatabase) {
            throw Errore(
                u"Il file %1 è un database in uso: scegliere un altro nome."_s.arg(QDir::toNativeSeparators(percorso)));
        }
    }
}

void rifiutaDatabase(const QString &percorso)
{
    rifiutaDatabaseAperto(percorso); // first: to open and close such a one would drop the engine's locks
    QFile file(percorso);
    const bool database = QFileInfo(percorso).suffix().compare(u"mdb", Qt::CaseInsensitive) == 0
                          || (file.open(QIODevice::ReadOnly) && file.peek(firmaDatabase.size()) == firmaDatabase);
    // A new name ending in mdb passes: only a file that exists is refused.
    if (database && file.exists())
        throw Errore(u"Il file %1 è un database: scegliere un altro nome."_s.arg(QDir::toNativeSeparators(percorso)));
}

void scriviFile(const QString &percorso, const QByteArray &contenuto)
{
    rifiutaDatabaseAperto(percorso);
    QSaveFile file(percorso);
    if (!file.open(QIODevice::WriteOnly | QIODevice::Unbuffered))
        impossibile(u"scrivere"_s, percorso, file.errorString());
    // A write of which only a part has fitted is no error for Qt, nor for the commit.
    if (file.write(contenuto) != contenuto.size())
        impossibile(u"scrivere"_s, percorso, qt_error_string());
    // Before the commit, which renames: otherwise a crash could leave the final name on contents
    // that never reached the disk. When something throws here, QSaveFile drops its temporary file
    // and the old target stays.
    portaSulDisco(file, percorso);
    if (!file.commit())
        impossibile(u"scrivere"_s, percorso, file.errorString());
}

void componiFile(const QString &percorso, const std::function<void(QIODevice &)> &scrivi)
{
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    scrivi(file);
    scriviFile(percorso, file.data());
}

void creaFile(const QString &percorso, const QByteArray &contenuto, QFile::Permissions permessi)
{
    QTemporaryFile file(percorso);
    if (!file.open() || file.write(contenuto) != contenuto.size())
        impossibile(u"scrivere"_s, percorso, file.errorString());
    portaSulDisco(file, percorso);
    file.close();
    file.setPermissions(permessi);
    // rename does not overwrite. When another file has the name already, nothing is thrown and the
    // temporary one removes itself. After a success that removal must be off, or the finished file
    // would go too.
    if (file.rename(percorso))
        file.setAutoRemove(false);
}

void eliminaFile(const QString &percorso)
{
    QFile file(percorso);
    file.setPermissions(file.permissions() | QFile::WriteOwner);
    if (!file.remove())
        impossibile(u"eliminare"_s, percorso, file.errorString());
}

void creaCartella(const QString &percorso)
{
    if (!QDir().mkpath(percorso))
        throw Errore(u"Impossibile creare la cartella "_s + QDir::toNativeSeparators(percorso));
}
