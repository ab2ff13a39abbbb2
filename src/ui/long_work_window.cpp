#include "ui/long_work_window.h"

#include "ui/progress_input.h"

#include <QAbstractEventDispatcher>
#include <QThread>
#include <QWindow>

namespace {

QProgressDialog *inCorso()
{
    for (QWidget *finestra : QApplication::topLevelWidgets()) {
        if (auto *avanzamento = qobject_cast<QProgressDialog *>(finestra); avanzamento && !avanzamento->wasCanceled())
            return avanzamento;
    }
    return nullptr;
}

// The desk needs a moment for it, and the next step of the work may be long.
void attendiCheSiVeda(const QPointer<QProgressDialog> &finestra)
{
    const SoloAvanzamento ascolto(finestra);
    const QDeadlineTimer limite(200);
    while (finestra && finestra->isVisible() && !finestra->windowHandle()->isExposed() && !limite.hasExpired()) {
        QThread::msleep(5);
        QCoreApplication::processEvents();
    }
}

} // namespace

void riprendiIlTrattenuto()
{
    QAbstractEventDispatcher::instance()->wakeUp();
}

LavoroLungo::Spia finestraDelLavoro(const QString &titolo, int totale)
{
    QPointer finestra = inCorso();
    std::shared_ptr<QObject> propria;
    if (!finestra) {
        finestra = new QProgressDialog(titolo, u"&Interrompi"_s, 0, totale, QApplication::activeWindow());
        propria.reset(finestra.get(), [finestra](QObject *) { delete finestra.get(); }); // unless its parent has
        finestra->setWindowModality(Qt::ApplicationModal);
        finestra->setAutoClose(false);
        finestra->setAutoReset(false);
        finestra->setValue(0); // else the bar is blank until it reaches one per cent
    }
    finestra->show(); // before any input is taken: it keeps that from the other windows
    attendiCheSiVeda(finestra);
    return [finestra, propria](int fatti) {
        const SoloAvanzamento ascolto(finestra);
        if (finestra && propria)
            finestra->setValue(fatti);
        riprendiIlTrattenuto();
        QCoreApplication::processEvents();
        return finestra && !finestra->wasCanceled();
    };
}
