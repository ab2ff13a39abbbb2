/*
 * Makes temporary folders that are marked as in use by a lock file, and clears old files out of a
 * folder tree. CartellaProvvisoria keeps its lock while the object lives; elimina skips each
 * subfolder whose lock tenuta finds taken.
 */
#include "core/temporary_files.h"

namespace {

const QString segnoTenuta = u"/.tenuta"_s;

bool tenuta(const QString &cartella)
{
    QLockFile blocco(cartella + segnoTenuta);
    blocco.setStaleLockTime(0); // only with its program
    // The file must exist first, since tryLock() would create it in folders that never had one.
    return QFileInfo::exists(blocco.fileName()) && !blocco.tryLock();
}

void elimina(const QString &cartella, const QDateTime &limite)
{
    for (const QFileInfo &trovato : QDir(cartella).entryInfoList(QDir::Dirs | QDir::Files | QDir::Hidden
                                                                 | QDir::NoSymLinks | QDir::NoDotAndDotDot)) {
        const QString percorso = trovato.filePath();
        // Noted before the descent, because deleting entries gives the folder a new date.
        const bool vecchio = trovato.lastModified() < limite;
        if (trovato.isDir()) {
            if (tenuta(percorso))
                continue;
            elimina(percorso, limite);
            if (vecchio)
                QDir().rmdir(percorso); // unless something is left in it
        } else if (vecchio && !QDir::match(u"Local*.mdb*"_s, trovato.fileName())) {
            QFile::remove(percorso);
        }
    }
}

} // namespace

CartellaProvvisoria::CartellaProvvisoria()
    : QTemporaryDir(Cartelle::temporanea() + u"XXXXXX"_s), m_tenuta(path() + segnoTenuta)
{
    // The base class has made the folder by now, so the lock file has a place to go.
    if (!isValid() || !m_tenuta.tryLock())
        throw Errore(u"Impossibile creare una cartella temporanea: "_s + errorString());
}

void eliminaVecchiTemporanei(const QString &cartella, const QDateTime &adesso)
{
    elimina(cartella, adesso.addSecs(-12 * 3600));
}
