// The report printer: Lindovar VARIABLES_FILE

#include "core/application.h"
#include "programs/lindovar/report_printer.h"
#include "ui/report_preview.h"

int main(int argc, char **argv)
{
    Applicazione app(argc, argv);

    DialogoUtente dialogo;
    std::unique_ptr<AnteprimaReport> finestra;
    StampaDaVariabili stampa(dialogo, [&](DocumentoStampa documento) {
        finestra = std::make_unique<AnteprimaReport>(std::move(documento), u"Stampa Ravi"_s, dialogo);
        finestra->show();
    });
    stampa.esegui(QApplication::arguments().mid(1).join(u' '));
    return finestra && finestra->isVisible() ? QApplication::exec() : 0;
}
