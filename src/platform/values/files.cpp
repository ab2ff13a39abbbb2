#include "platform/values/files.h"

#include "platform/values/error.h"

namespace {

[[noreturn]] void impossibile(const QString &azione, const QString &percorso, const QFileDevice &file)
{
    throw Errore(
        u"Impossibile %1 il file %2: %3"_s.arg(azione, QDir::toNativeSeparators(percorso), file.errorString()));
}

} // namespace

QByteArray leggiFile(const QString &percorso)
{
    QFile file(percorso);
    const QByteArray contenuto = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    if (file.error() != QFile::NoError || !file.isOpen())
        impossibile(u"leggere"_s, percorso, file);
    return contenuto;
}

void scriviFile(const QString &percorso, const QByteArray &contenuto)
{
    QSaveFile file(percorso);
    if (!file.open(QIODevice::WriteOnly) || file.write(contenuto) != contenuto.size() || !file.commit())
        impossibile(u"scrivere"_s, percorso, file);
}

void eliminaFile(const QString &percorso)
{
    QFile file(percorso);
    file.setPermissions(file.permissions() | QFile::WriteOwner);
    if (!file.remove())
        impossibile(u"eliminare"_s, percorso, file);
}

void creaCartella(const QString &percorso)
{
    if (!QDir().mkpath(percorso))
        throw Errore(u"Impossibile creare la cartella "_s + QDir::toNativeSeparators(percorso));
}
