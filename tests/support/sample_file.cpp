/*
 * Gives tests the sample register of an edition, which the program campione makes in a folder
 * beside the test program. A register that is still up to date is used again, also by later runs;
 * otherwise its folder is emptied and made anew. A lock file lets one process at a time check and
 * build.
 */
#include "support/sample_file.h"

#include "core/session.h"
#include "platform/values/files.h"

#include <QDirIterator>
#include <QLockFile>
#include <QProcess>

namespace {

QString programma()
{
    return QCoreApplication::applicationDirPath() + u"/../app/campione"_s;
}

// Older than the program, or than what it reads, it may lack something.
bool attuale(const QString &registro)
{
    const QDateTime fatto = QFileInfo(registro).lastModified();
    // A register that does not exist has no valid date and counts as outdated.
    if (!fatto.isValid() || fatto < QFileInfo(programma()).lastModified())
        return false;
    QDirIterator letti(Cartelle::di({}).dati, {u"*.tsv"_s, u"*.schema"_s}, QDir::Files, QDirIterator::Subdirectories);
    while (letti.hasNext()) {
        if (letti.nextFileInfo().lastModified() > fatto)
            return false;
    }
    return true;
}

} // namespace

void faiCampione(const QString &registro, const QString &edizione)
{
    QProcess processo;
    processo.setProcessChannelMode(QProcess::MergedChannels);
    processo.start(programma(), {registro, edizione, u"prova"_s});
    if (!processo.waitForFinished(-1) || processo.exitStatus() != QProcess::NormalExit || processo.exitCode() != 0)
        throw Errore(u"%1: %2 %3"_s.arg(programma(), processo.errorString(), QString::fromUtf8(processo.readAll())));
}

QString campione(const QString &edizione)
{
    const QDir qui(QCoreApplication::applicationDirPath());
    const QString cartella = qui.filePath(u"campioni/"_s + edizione);
    const QString registro = cartella + u"/Db/Kestrova.mdb"_s;
    creaCartella(qui.filePath(u"campioni"_s));
    QLockFile blocco(cartella + u".lock"_s);
    // Zero lifts the age limit, after which others could take over the lock during a long build.
    blocco.setStaleLockTime(0);
    blocco.lock();
    // Checked under the lock, so whoever waited finds the register that another process has just
    // made.
    if (attuale(registro))
        return registro;
    QDir(cartella).removeRecursively();
    faiCampione(registro, edizione);
    return registro;
}
