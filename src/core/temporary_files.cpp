#include "core/temporary_files.h"

#include <QDirIterator>

void eliminaVecchiTemporanei(const QString &cartella, const QDateTime &adesso)
{
    const QDateTime limite = adesso.addSecs(-12 * 3600);
    for (QDirIterator elenco(cartella, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); elenco.hasNext();) {
        const QFileInfo file = elenco.nextFileInfo();
        if (file.lastModified() < limite && !QDir::match(u"Local*.mdb*"_s, file.fileName()))
            QFile::remove(file.filePath());
    }
    // What came from outside had a folder of its own; one that still holds something stays.
    for (const QString &vuota : QDir(cartella).entryList({u"DaFuori-*"_s}, QDir::Dirs))
        QDir(cartella).rmdir(vuota);
}
