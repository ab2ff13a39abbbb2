#include "support/test_main.h"

std::vector<Prove::Crea> &Prove::elenco()
{
    static std::vector<Crea> elenco;
    return elenco;
}

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", qEnvironmentVariableIsSet("QT_QPA_PLATFORM") ? qgetenv("QT_QPA_PLATFORM") : "offscreen");
    QApplication app(argc, argv);
    QApplication::setStyle(u"Fusion"_s);
    // What windows remember of a workstation lasts as long as the test.
    const QTemporaryDir postazione;
    QCoreApplication::setOrganizationName(u"Prove"_s);
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, postazione.path());
    QStandardPaths::setTestModeEnabled(true);
    int fallite = 0;
    for (const Prove::Crea &crea : Prove::elenco())
        fallite += QTest::qExec(crea().get(), argc, argv) != 0;
    return fallite;
}
