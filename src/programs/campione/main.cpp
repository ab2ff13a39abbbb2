// Makes a register full of invented people: campione PATH [edizione]

#include "core/session.h"
#include "sample/sample.h"

int main(int argc, char **argv)
{
    QCoreApplication app(argc, argv);
    const QStringList argomenti = QCoreApplication::arguments();
    if (argomenti.size() < 2 || argomenti[1].startsWith(u'-')) {
        qInfo("campione PATH [edizione]");
        return argomenti.value(1) == u"--help" ? 0 : 2;
    }
    try {
        creaCampione(argomenti[1], Cartelle::di({}).dati, Edizione::trova(argomenti.value(2, u"TESSAVORNE"_s)),
                     {.oggi = QDate::currentDate()});
    } catch (const std::exception &errore) {
        qCritical("%s", errore.what());
        return 1;
    }
    return 0;
}
