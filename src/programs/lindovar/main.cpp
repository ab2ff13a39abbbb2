// The report printer: Lindovar VARIABLES_FILE

#include "core/session.h"
#include "programs/lindovar/report_printer.h"
#include "ui/report_preview.h"
#include "ui/style.h"

int main(int argc, char **argv)
{
    QApplication app(argc, argv);
    impostaStile(app, Cartelle::di({}).dati);

    DialogoUtente dialogo;
    std::unique_ptr<AnteprimaReport> finestra;
    StampaDaVariabili stampa(dialogo, [&](DocumentoStampa documento) {
        finestra = std::make_unique<AnteprimaReport>(std::move(documento), u"Stampa Ravi"_s, dialogo);
        finestra->show();
    });
    stampa.esegui(QApplication::arguments().mid(1).join(u' '));
    return finestra && finestra->isVisible() ? QApplication::exec() : 0;
}
