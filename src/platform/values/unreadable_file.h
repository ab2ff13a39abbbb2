#pragma once

#include "platform/values/error.h"

// A file from outside that cannot be used, with its name.
class FileIllegibile : public Errore
{
public:
    FileIllegibile(const QString &percorso, const QString &motivo)
        : Errore(u"Impossibile leggere il file %1: %2"_s.arg(QDir::toNativeSeparators(percorso), motivo))
    {
    }
    // For whatever went wrong while it was read; an error that names the file already stays as it is.
    FileIllegibile(const QString &percorso, const std::exception &causa)
        : FileIllegibile(dynamic_cast<const FileIllegibile *>(&causa)
                             ? static_cast<const FileIllegibile &>(causa)
                             : FileIllegibile(percorso, QString::fromUtf8(causa.what())))
    {
    }
};
