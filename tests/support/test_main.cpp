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
    QStandardPaths::setTestModeEnabled(true);
    int fallite = 0;
    for (const Prove::Crea &crea : Prove::elenco())
        fallite += QTest::qExec(crea().get(), argc, argv) != 0;
    return fallite;
}
