// The database utility: Corvessa [DATABASE BACKUP_FOLDER APPLICATION WORKSTATION]

#include "core/application.h"
#include "core/workstation.h"
#include "programs/corvessa/utility_window.h"

// Opens the utility's window on the data from the command line and waits until it is closed. An
// exception that gets this far is shown in a box, and the exit code is 1.
int main(int argc, char **argv)
{
    Applicazione app(argc, argv);
    PostazioneLocale::presenta(u"Corvessa"_s);
    DialogoUtente dialogo;
    try {
        frmCorvessa(DatiUtilita::GetCommandLine(QApplication::arguments().mid(1)), dialogo).exec();
        return 0;
    } catch (const std::exception &errore) {
        dialogo.mostra(u"Errore imprevisto \n"_s + QString::fromUtf8(errore.what()), Icona::Errore, u"ATTENZIONE!"_s);
        return 1;
    }
}
