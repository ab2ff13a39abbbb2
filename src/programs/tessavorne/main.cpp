#include "core/application.h"
#include "shell/startup.h"

// The office program. It runs under many names: each is an edition, PROTOCOLLO and VEKMAILPEC have a window of their
// own.
int main(int argc, char **argv)
{
    Applicazione app(argc, argv);
    QCoreApplication::setApplicationVersion(QStringLiteral(VERSIONE));
    return avviaProgramma(QCoreApplication::arguments());
}
