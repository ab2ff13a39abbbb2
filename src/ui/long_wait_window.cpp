#include "ui/long_wait_window.h"

#include <QSocketNotifier>

#include <unistd.h>

namespace {

constexpr QStringView opzione = u"--attesa";
constexpr int fermata = 3; // a copy that fails to show stops nothing

} // namespace

AttesaLunga::Spia FinestraDiAttesa::apri(const QString &motivo)
{
    const std::shared_ptr<QProcess> copia(new QProcess, [](QProcess *finita) {
        finita->kill();
        finita->waitForFinished();
        delete finita;
    });
    copia->start(QCoreApplication::applicationFilePath(),
                 {opzione.toString(), QGuiApplication::applicationDisplayName(), motivo});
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
    QProgressDialog finestra(argomenti.value(3), u"&Interrompi"_s, 0, 0, nullptr, Qt::WindowStaysOnTopHint);
    finestra.setWindowTitle(argomenti.value(2));
    auto *interrompi = finestra.findChild<QPushButton *>();
    interrompi->setFocusPolicy(Qt::NoFocus); // what the user types ahead must not press it
    interrompi->setAutoDefault(false);
    const QSocketNotifier orfana(STDIN_FILENO, QSocketNotifier::Read); // the pipe closes with the program that waits
    QObject::connect(&orfana, &QSocketNotifier::activated, [] { std::_Exit(0); });
    finestra.exec();
    std::_Exit(fermata);
}
