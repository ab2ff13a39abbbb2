// Replaces the office program and starts it again: Ferrumac SOURCE TARGET VERSION

#include "core/application.h"
#include "core/workstation.h"
#include "programs/ferrumac/updater_window.h"

// Returns 0 when the window has run through its work, and 1 after showing a message for an
// exception.
int main(int argc, char **argv)
{
    Applicazione app(argc, argv);
    PostazioneLocale::presenta(u"Ferrumac"_s);
    DialogoUtente dialogo;
    std::optional<Sostituzione> sostituzione;
    try {
        sostituzione = Sostituzione::GetCommandLine(QApplication::arguments().mid(1));
        frmFerrumac(dialogo).esegui(*sostituzione);
        return 0;
    } catch (const std::exception &errore) {
        // Still empty when reading the arguments threw, which gives the general message; once
        // filled, the error's own text is shown.
        if (sostituzione)
            dialogo.mostra(QString::fromUtf8(errore.what()), Icona::Errore, u"Errore Imprevisto"_s);
        else
            dialogo.mostra(u"Errore imprevisto"_s, Icona::Errore, u"Ferrumac"_s);
        return 1;
    }
}
