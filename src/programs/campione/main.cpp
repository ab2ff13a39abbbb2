// Makes a register full of invented people: campione PATH [edizione [prova]]

#include "core/session.h"
#include "sample/sample.h"

#include <unistd.h>

// What a power cut damages is made anew: nothing here waits for the disk.
extern "C" int fdatasync(int)
{
    return 0;
}

int main(int argc, char **argv)
{
    QCoreApplication app(argc, argv);
    const QStringList argomenti = QCoreApplication::arguments();
    if (argomenti.size() < 2 || argomenti[1].startsWith(u'-')) {
        qInfo("campione PATH [edizione [prova]]");
        return argomenti.value(1) == u"--help" ? 0 : 2;
    }
    // A small one for the tests: looked at on their day, and SEGRETERIA has no password.
    const Misura misura =
        argomenti.value(3) == u"prova"
            ? Misura{.iscritti = 40, .praticanti = 15, .anniQuote = 2, .protocolli = 20, .password = {}}
            : Misura{.oggi = QDate::currentDate()};
    try {
        creaCampione(argomenti[1], Cartelle::di({}).dati, Edizione::trova(argomenti.value(2, u"TESSAVORNE"_s)), misura);
    } catch (const std::exception &errore) {
        qCritical("%s", errore.what());
        return 1;
    }
    return 0;
}
