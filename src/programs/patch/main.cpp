// Installs the patch that lies beside it.

#include "core/application.h"
#include "core/workstation.h"
#include "update/patch/patch_window.h"

int main(int argc, char **argv)
{
    Applicazione app(argc, argv);
    PostazioneLocale::presenta(u"Patch"_s);
    DialogoUtente dialogo;
    using namespace Aggiornamento;
    // The folder passed is the executable's own, not the current directory; the exit code is 0
    // only if mostraPatch succeeds.
    return mostraPatch(dialogo, QCoreApplication::applicationDirPath(), FinestraPatch::DaSola) ? 0 : 1;
}
