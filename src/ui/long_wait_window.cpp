#include "ui/long_wait_window.h"

#include <QBackingStore>
#include <QSocketNotifier>

#include <unistd.h>

namespace {

constexpr QStringView opzione = u"--attesa";
constexpr int fermata = 3; // a copy that fails to show stops nothing

// The window of the work which the wait is a step of can't be pressed meanwhile: the copy covers it.
QByteArray postoDelLavoro()
{
    for (const QWidget *finestra : QApplication::topLevelWidgets()) {
        if (qobject_cast<const QProgressDialog *>(finestra) && finestra->isVisible())
            return finestra->saveGeometry();
    }
    return {};
}

// Nothing is painted during the wait, but what was painted before wipes off a window that has just gone.
void ripulisciLoSchermo()
{
    for (const QWidget *finestra : QApplication::topLevelWidgets()) {
        if (finestra->isVisible() && finestra->backingStore())
            finestra->backingStore()->flush(finestra->rect());
    }
}

} // namespace

AttesaLunga::Spia FinestraDiAttesa::apri(const QString &motivo, bool fermabile)
{
    ripulisciLoSchermo();
    const std::shared_ptr<QProcess> copia(new QProcess, [](QProcess *finita) {
        finita->kill();
        finita->waitForFinished();
        delete finita;
    });
    // This very program, whatever has taken the place of its file since.
    copia->start(u"/proc/self/exe"_s,
                 {opzione.toString(), QGuiApplication::applicationDisplayName(), motivo,
                  fermabile ? u"&Interrompi"_s : QString(), QString::fromLatin1(postoDelLavoro().toHex())});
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
    if (finestra.restoreGeometry(QByteArray::fromHex(argomenti.value(5).toLatin1())))
        finestra.resize(finestra.size().expandedTo(finestra.sizeHint()));
    const QSocketNotifier orfana(STDIN_FILENO, QSocketNotifier::Read); // the pipe closes with the program that waits
    QObject::connect(&orfana, &QSocketNotifier::activated, [] { std::_Exit(0); });
    finestra.exec();
    std::_Exit(fermata);
}
