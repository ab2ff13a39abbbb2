// The report printer: Lindovar VARIABLES_FILE

#include "core/application.h"
#include "core/unattended.h"
#include "programs/lindovar/report_printer.h"
#include "ui/report_preview.h"

namespace {

// Without a screen nobody could close a box: the program that started this one reads what it has to say.
class DialogoSenzaSchermo : public DialogoAutomatico
{
public:
    DialogoSenzaSchermo() : DialogoAutomatico({}) { }
    void mostra(const QString &testo, Icona, const QString &) override { QTextStream(stdout) << testo << Qt::endl; }
};

} // namespace

int main(int argc, char **argv)
{
    Applicazione app(argc, argv);

    DialogoUtente conSchermo;
    DialogoSenzaSchermo senzaSchermo;
    Dialogo &dialogo = QApplication::platformName() == u"offscreen" ? static_cast<Dialogo &>(senzaSchermo) : conSchermo;
    std::unique_ptr<AnteprimaReport> finestra;
    StampaDaVariabili stampa(dialogo, [&](DocumentoStampa documento) {
        finestra = std::make_unique<AnteprimaReport>(std::move(documento), u"Stampa Ravi"_s, dialogo);
        finestra->show();
    });
    stampa.esegui(QApplication::arguments().mid(1).join(u' '));
    return finestra && finestra->isVisible() ? QApplication::exec() : 0;
}
