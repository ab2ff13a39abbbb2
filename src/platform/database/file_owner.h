#pragma once

#include <sys/stat.h>
#include <unistd.h>

// Gives a file the owner and the permissions of another, and those that are named, as far as this account may: the
// other workstations must go on writing it, whoever made it.
inline void stessiPermessi(const QString &percorso, const QString &modello, mode_t inPiu = 0)
{
    struct stat meta;
    if (::stat(QFile::encodeName(modello).constData(), &meta) != 0)
        return;
    const QByteArray nome = QFile::encodeName(percorso);
    if (::chown(nome.constData(), meta.st_uid, meta.st_gid) != 0)
        std::ignore = ::chown(nome.constData(), uid_t(-1), meta.st_gid);
    ::chmod(nome.constData(), (meta.st_mode & 0777) | inPiu);
}
