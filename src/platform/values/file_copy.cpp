/*
 * Replaces files by writing the new content beside the target, flushing it to disk and renaming it
 * into place. copiaFile() fills a ".nuovo" neighbour through travasa() and hands it to
 * mettiAlPosto(); that one calls copiaFile() in turn when the rename would cross file systems,
 * since a neighbour of the target can be renamed. aggiungiFile() and nomeLibero() replace nothing
 * and look for an unused name instead.
 */
#include "platform/values/file_copy.h"

#include "platform/values/long_work.h"

#include <fcntl.h>
#include <unistd.h>

namespace {

[[noreturn]] void impossibile(const QString &destinazione, const QString &motivo)
{
    throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(QDir::toNativeSeparators(destinazione), motivo));
}

QString senzaCollegamenti(const QString &percorso)
{
    const QFileInfo file(percorso);
    // With a link resolved, the rename replaces the file it points to and the link stays.
    // canonicalFilePath() is empty for a missing file, hence the other branch.
    return file.exists() ? file.canonicalFilePath() : file.absoluteFilePath();
}

bool sulDisco(const QString &percorso)
{
    const int file = ::open(QFile::encodeName(percorso).constData(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return false;
    const auto chiudi = qScopeGuard([file] { ::close(file); });
    return ::fsync(file) == 0;
}

// The file that has failed, if one has.
const QFile *travasa(QFile &da, QFile &a, LavoroLungo *lavoro)
{
    if (!da.open(QIODevice::ReadOnly | QIODevice::Unbuffered))
        return &da;
    // Only the owner can read the copy until the source's permissions are set at the end. NewOnly
    // refuses a file that is already there.
    if (!a.open(QIODevice::NewOnly | QIODevice::Unbuffered, QFile::ReadOwner | QFile::WriteOwner))
        return &a;
    QByteArray blocco(1024 * 1024, Qt::Uninitialized);
    while (const qint64 letti = da.read(blocco.data(), blocco.size())) {
        if (letti < 0)
            return &da;
        if (a.write(blocco.constData(), letti) != letti)
            return &a;
        if (lavoro)
            lavoro->vaiA();
    }
    // Some shares let nobody set a date; the copy is good all the same.
    a.setFileTime(da.fileTime(QFile::FileModificationTime), QFile::FileModificationTime);
    // The User flags tell what the running process may do, not the owner's rights, so they are
    // left out.
    if (!a.setPermissions(da.permissions() & ~(QFile::ReadUser | QFile::WriteUser | QFile::ExeUser)))
        return &a;
    da.close();
    a.close(); // a share may tell of a full disk only now
    return a.error() == QFile::NoError ? nullptr : &a;
}

} // namespace

void copiaFile(const QString &sorgente, const QString &destinazione, LavoroLungo *lavoro)
{
    const QString inCorso = senzaCollegamenti(destinazione) + u".nuovo"_s;
    // A leftover of an interrupted copy would make NewOnly fail.
    QFile::remove(inCorso);
    // After a successful rename nothing has this name any more, and the removal does nothing.
    const auto pulisci = qScopeGuard([&inCorso] { QFile::remove(inCorso); });
    QFile da(sorgente);
    QFile a(inCorso);
    if (const QFile *guasto = travasa(da, a, lavoro)) {
        // A write of which only a part has fitted is no error for Qt.
        const QString motivo = guasto->error() == QFile::NoError ? qt_error_string() : guasto->errorString();
        throw Errore(u"Impossibile copiare il file %1 in %2: %3"_s.arg(QDir::toNativeSeparators(sorgente),
                                                                       QDir::toNativeSeparators(destinazione), motivo));
    }
    mettiAlPosto(inCorso, destinazione);
}

void mettiAlPosto(const QString &pronto, const QString &destinazione)
{
    const QString vera = senzaCollegamenti(destinazione);
    if (!sulDisco(pronto))
        impossibile(destinazione, qt_error_string());
    if (::rename(QFile::encodeName(pronto).constData(), QFile::encodeName(vera).constData()) == 0) {
        // Flushing the folder makes the rename itself last through a power cut.
        sulDisco(QFileInfo(vera).path()); // not every share can do so for a folder
        return;
    }
    if (errno != EXDEV)
        impossibile(destinazione, qt_error_string());
    copiaFile(pronto, destinazione);
    // Reached only when the copy succeeded; if it throws, pronto is still there.
    QFile::remove(pronto);
}

QString aggiungiFile(const QString &cartella, const QString &nome, const QByteArray &contenuto)
{
    // Taken from the original name, so "a.pdf" is followed by "a (2).pdf" and "a (3).pdf"; without
    // a dot the number goes at the end.
    const qsizetype punto = nome.contains(u'.') ? nome.lastIndexOf(u'.') : nome.size();
    QFile file(QDir(cartella).filePath(nome));
    for (int copia = 2; !file.open(QIODevice::WriteOnly | QIODevice::NewOnly); ++copia) {
        // A failure with no such file there is a real one, and another name wouldn't help.
        if (!file.exists())
            impossibile(file.fileName(), file.errorString());
        file.setFileName(QDir(cartella).filePath(QString(nome).insert(punto, u" (%1)"_s.arg(copia))));
    }
    if (file.write(contenuto) != contenuto.size() || !file.flush()) {
        const QString motivo = qt_error_string();
        file.close();
        QFile::remove(file.fileName()); // file.remove() would stop at the error of closing it
        impossibile(file.fileName(), motivo);
    }
    return file.fileName();
}

QString nomeLibero(QDateTime momento, const std::function<QString(const QDateTime &)> &nome)
{
    // The name must change with the second, or this never ends. It is not reserved: the caller
    // still has to create the file.
    while (QFileInfo::exists(nome(momento)))
        momento = momento.addSecs(1);
    return nome(momento);
}
