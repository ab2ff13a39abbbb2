#include "core/application.h"
#include "platform/values/loose_thread.h"
#include "shell/first_start.h"
#include "shell/startup.h"

// The office program. It runs under many names: each is an edition, PROTOCOLLO and VEKMAILPEC have a window of their
// own.
int main(int argc, char **argv)
{
    if (argc > 1 && QString::fromLocal8Bit(argv[1]) == opzioneNuovoRegistro) {
        const QCoreApplication senzaSchermo(argc, argv);
        return nuovoRegistro(QCoreApplication::arguments());
    }
    if (argc > 1 && std::string_view(argv[1]) == "--version")
        return std::puts(VERSIONE) < 0;
    Applicazione app(argc, argv);
    QCoreApplication::setApplicationVersion(QStringLiteral(VERSIONE));
    return ThreadLiberi::concludi(avviaProgramma(QCoreApplication::arguments()));
}
