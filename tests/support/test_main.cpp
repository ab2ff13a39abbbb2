/*
 * Runs the test classes that PROVA has entered, or the one named first on the command line, and
 * returns how many failed.
 */
#include "support/test_main.h"

#include "platform/values/loose_thread.h"
#include "support/shared.h"
#include "support/workstation.h"

std::vector<Prove::Crea> &Prove::elenco()
{
    // Local to the function, so that it exists when the static Prove objects of other files enter
    // themselves before main.
    static std::vector<Crea> elenco;
    return elenco;
}

namespace {

int eseguiProve()
{
    const QTemporaryDir postazione; // lasts as long as the test
    preparaPostazione(postazione.path());

    QStringList argomenti = QCoreApplication::arguments();
    // The name is taken out because Qt Test would read it as a function: "TestEuro somma" runs
    // somma of TestEuro.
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
    // Shared objects end here, while the QApplication and the temporary workstation still exist.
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
