// Updates a register from the reference database beside it, then installs the patch that lies there:
// Brunnak [REGISTER EDITION PROGRAM]

#include "core/application.h"
#include "core/workstation.h"
#include "update/update_window.h"

int main(int argc, char **argv)
{
    Applicazione app(argc, argv);
    PostazioneLocale::presenta(u"Brunnak"_s);
    QApplication::setQuitOnLastWindowClosed(false);
    DialogoUtente dialogo;
    mostraAggiornamento(dialogo, Aggiornamento::GetCommandLine(QApplication::arguments().mid(1)));
    return 0;
}
