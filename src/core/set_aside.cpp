/*
 * Moves files into a newly named folder, stopping with an error at the first that cannot be moved;
 * those before it stay moved.
 */
#include "core/set_aside.h"

#include "platform/values/files.h"

#include <QUuid>

void accantona(const Cartelle &cartelle, const QString &nome, const QStringList &file)
{
    if (file.isEmpty())
        return;
    const QDir posto(cartelle.scan() + u"SenzaProtocollo/"_s + nome + u'_'
                     + QUuid::createUuid().toString(QUuid::Id128));
    creaCartella(posto.path());
    // Only the file name is kept, so two files of the same name in one call collide.
    for (const QString &percorso : file)
        spostaFile(percorso, posto.filePath(QFileInfo(percorso).fileName()));
}

void spostaFile(const QString &da, const QString &a)
{
    if (QFileInfo(da).isDir() || !QDir().rename(da, a))
        throw Errore(
            u"Impossibile spostare il file %1 in %2."_s.arg(QDir::toNativeSeparators(da), QDir::toNativeSeparators(a)));
}
