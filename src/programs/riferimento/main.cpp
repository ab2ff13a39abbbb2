// For the build: makes the reference database of the update. riferimento PATH

#include "core/session.h"
#include "update/reference_database.h"

int main(int argc, char **argv)
{
    QCoreApplication app(argc, argv);
    const QString percorso = QCoreApplication::arguments().value(1);
    if (percorso.isEmpty() || percorso.startsWith(u'-')) {
        qInfo("riferimento PATH");
        return percorso == u"--help" ? 0 : 2;
    }
    try {
        Aggiornamento::creaRiferimento(percorso, Cartelle::di({}).dati);
    } catch (const std::exception &errore) {
        qCritical("%s", errore.what());
        return 1;
    }
    return 0;
}
