#include "ui/long_wait_window.h"

#include <QSocketNotifier>

#include <unistd.h>

namespace {

constexpr QStringView opzione = u"--attesa";
constexpr int fermata = 3; // a copy that fails to show stops nothing

} // namespace

AttesaLunga::Spia FinestraDiAttesa::apri(const QString &motivo, bool fermabile)
{
    // One window at a time: that of the work which the wait is a step of comes back afterwards.
    const auto finestre = QApplication::topLevelWidgets();
    const auto sua = std::ranges::find_if(
        finestre, [](QWidget *una) { return qobject_cast<QProgressDialog *>(una) && una->isVisible(); });
    const QPointer lavoro = sua == finestre.end() ? nullptr : static_cast<QProgressDialog *>(*sua);
    if (lavoro)
        lavoro->hide();
    const std::shared_ptr<QProcess> copia(new QProcess, [lavoro](QProcess *finita) {
        finita->kill();
        finita->waitForFinished();
        delete finita;
        if (lavoro)
            lavoro->show();
    });
    // This very program, whatever has taken the place of its file since.
    copia->start(u"/proc/self/exe"_s, {opzione.toString(), QGuiApplication::applicationDisplayName(), motivo,
                                       fermabile ? u"&Interrompi"_s : QString()});
    return [copia] {
        copia->waitForFinished(0);
        return copia->state() != QProcess::NotRunning || copia->exitStatus() != QProcess::NormalExit
               || copia->exitCode() != fermata;
    };
}

void FinestraDiAttesa::mostraSeChiesta()
{
    const QStringList argomenti = QCoreApplication::arguments();
    if (argomenti.value(1) != opzione)
        return;
    QProgressDialog finestra(argomenti.value(3), argomenti.value(4), 0, 0, nullptr, Qt::WindowStaysOnTopHint);
    finestra.setWindowTitle(argomenti.value(2));
    if (argomenti.value(4).isEmpty()) {
        finestra.setCancelButton(nullptr);
        finestra.setWindowFlag(Qt::WindowDoesNotAcceptFocus);
    } else {
        auto *interrompi = finestra.findChild<QPushButton *>();
        interrompi->setFocusPolicy(Qt::NoFocus); // what the user types ahead must not press it
        interrompi->setAutoDefault(false);
    }
    const QSocketNotifier orfana(STDIN_FILENO, QSocketNotifier::Read); // the pipe closes with the program that waits
    QObject::connect(&orfana, &QSocketNotifier::activated, [] { std::_Exit(0); });
    finestra.exec();
    std::_Exit(fermata);
}
