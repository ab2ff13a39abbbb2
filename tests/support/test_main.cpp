#include "support/test_main.h"

#include "platform/values/files.h"
#include "platform/values/loose_thread.h"
#include "support/shared.h"

std::vector<Prove::Crea> &Prove::elenco()
{
    static std::vector<Crea> elenco;
    return elenco;
}

namespace {

int eseguiProve()
{
    // What windows remember of a workstation lasts as long as the test.
    const QTemporaryDir postazione;
    QCoreApplication::setOrganizationName(u"Prove"_s);
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, postazione.path());
    for (const char *cartella : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_RUNTIME_DIR"})
        qputenv(cartella, QFile::encodeName(postazione.path()));
    // Its scanners are SANE's two make-believe ones: a feeder gives ten pages.
    scriviFile(postazione.filePath(u"dll.conf"_s), "test\n");
    scriviFile(postazione.filePath(u"test.conf"_s), "number_of_devices 2\ntest-picture \"Color pattern\"\n");
    qputenv("SANE_CONFIG_DIR", QFile::encodeName(postazione.path()));

    QStringList argomenti = QCoreApplication::arguments();
    const QString classe = argomenti.value(1).startsWith(u"Test") ? argomenti.takeAt(1) : QString();
    int eseguite = 0;
    int fallite = 0;
    for (const Prove::Crea &crea : Prove::elenco()) {
        const std::unique_ptr<QObject> prova = crea();
        if (!classe.isEmpty() && classe != QLatin1String(prova->metaObject()->className()))
            continue;
        ++eseguite;
        try {
            fallite += QTest::qExec(prova.get(), argomenti) != 0;
        } catch (const std::exception &errore) { // Qt Test has named the function, but not the reason
            qCritical("FAIL!  : %s", errore.what());
            ++fallite;
        }
    }
    if (eseguite == 0)
        qFatal("No test class of that name");
    condivisi().clear();
    return fallite;
}

} // namespace

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", qEnvironmentVariableIsSet("QT_QPA_PLATFORM") ? qgetenv("QT_QPA_PLATFORM") : "offscreen");
    const QApplication app(argc, argv);
    QApplication::setStyle(u"Fusion"_s);
    return ThreadLiberi::concludi(eseguiProve());
}
