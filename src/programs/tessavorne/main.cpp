#include "shell/startup.h"
#include "ui/style.h"

// The office program. It runs under many names: each is an edition, PROTOCOLLO and VEKMAILPEC have a window of their
// own.
int main(int argc, char **argv)
{
    QApplication app(argc, argv);
    QCoreApplication::setApplicationVersion(QStringLiteral(VERSIONE));
    impostaStile(app, Cartelle::di({}).dati);
    return avviaProgramma(QCoreApplication::arguments());
}
