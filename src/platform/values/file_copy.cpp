#include "platform/values/file_copy.h"

#include "platform/values/error.h"

#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

namespace {

[[noreturn]] void impossibile(const QString &destinazione, const QString &motivo)
{
    throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(QDir::toNativeSeparators(destinazione), motivo));
}

QString senzaCollegamenti(const QString &percorso)
{
    const QFileInfo file(percorso);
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

} // namespace

void copiaFile(const QString &sorgente, const QString &destinazione)
{
    const QString inCorso = senzaCollegamenti(destinazione) + u".nuovo"_s;
    QFile::remove(inCorso);
    const auto pulisci = qScopeGuard([&inCorso] { QFile::remove(inCorso); });
    const std::filesystem::path da = QFile::encodeName(sorgente).toStdString();
    const std::filesystem::path a = QFile::encodeName(inCorso).toStdString();
    std::error_code errore;
    if (!std::filesystem::copy_file(da, a, errore)) {
        throw Errore(u"Impossibile copiare il file %1 in %2: %3"_s.arg(QDir::toNativeSeparators(sorgente),
                                                                       QDir::toNativeSeparators(destinazione),
                                                                       qt_error_string(errore.value())));
    }
    // Some shares let nobody set a date; the copy is good all the same.
    if (const auto data = std::filesystem::last_write_time(da, errore); !errore)
        std::filesystem::last_write_time(a, data, errore);
    mettiAlPosto(inCorso, destinazione);
}

void mettiAlPosto(const QString &pronto, const QString &destinazione)
{
    const QString vera = senzaCollegamenti(destinazione);
    if (!sulDisco(pronto))
        impossibile(destinazione, qt_error_string());
    if (::rename(QFile::encodeName(pronto).constData(), QFile::encodeName(vera).constData()) == 0) {
        sulDisco(QFileInfo(vera).path()); // not every share can do so for a folder
        return;
    }
    if (errno != EXDEV)
        impossibile(destinazione, qt_error_string());
    copiaFile(pronto, destinazione);
    QFile::remove(pronto);
}

QString nomeLibero(QDateTime momento, const std::function<QString(const QDateTime &)> &nome)
{
    while (QFileInfo::exists(nome(momento)))
        momento = momento.addSecs(1);
    return nome(momento);
}
