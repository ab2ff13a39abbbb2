/*
 * Finds the viewer's executable in a command line kept in the settings, tells whether that file
 * exists, and starts it on a document.
 */
#include "protocol/documents/viewer.h"

#include "platform/process/program.h"

namespace {

// The setting holds a whole command line: "C:\Programmi\FreeViewer.exe" "%1".
QString programma()
{
    const QString comando = QSettings().value(u"FreeViewer/Shell/Open/Command"_s).toString();
    const QString estensione = u".exe"_s;
    const qsizetype fine = comando.indexOf(estensione, 0, Qt::CaseInsensitive);
    // Cutting after ".exe" keeps a path with spaces whole even without quotes: C:\My Apps\V.exe
    // "%1" gives C:\My Apps\V.exe.
    return fine < 0 ? QProcess::splitCommand(comando).value(0) : comando.left(fine + estensione.size()).remove(u'"');
}

} // namespace

bool FreeViewer::installato()
{
    return QFileInfo(programma()).isFile();
}

void FreeViewer::apri(const QString &percorso)
{
    Programma{programma(), {percorso}}.avvia();
}
