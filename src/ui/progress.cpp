/*
 * Drives a modal progress dialog step by step, letting pending events run between steps and
 * telling the caller whether to go on.
 */
#include "ui/progress.h"

#include "ui/long_work_window.h"
#include "ui/progress_input.h"

// A total of 0 becomes 1, since Qt shows a range from 0 to 0 as a busy bar.
Avanzamento::Avanzamento(const QString &titolo, int totale, QWidget *padre)
    : m_finestra(titolo, u"&Interrompi"_s, 0, std::max(totale, 1), padre)
{
    m_finestra.setWindowModality(Qt::ApplicationModal);
    m_finestra.setMinimumDuration(400);
    m_finestra.setAutoClose(false);
    m_finestra.setValue(0);
}

bool Avanzamento::avanza(const QString &testo)
{
    if (!testo.isEmpty())
        m_finestra.setLabelText(testo);
    return vaiA(m_fatti + 1);
}

bool Avanzamento::vaiA(int fatti)
{
    // Lives to the end of the call, so it also covers the events that setValue processes.
    const SoloAvanzamento ascolto(&m_finestra);
    riprendiIlTrattenuto();
    // The box itself looks at the user only when its bar moves.
    if (fatti == m_fatti)
        QCoreApplication::processEvents(m_finestra.isVisible() ? QEventLoop::AllEvents
                                                               : QEventLoop::ExcludeUserInputEvents);
    m_fatti = fatti;
    m_finestra.setValue(std::min(fatti, m_finestra.maximum()));
    return !interrotto();
}
