/*
 * An application-wide event filter that swallows input meant for the top-level windows visible at
 * its creation, other than the progress window.
 */
#include "ui/progress_input.h"

SoloAvanzamento::SoloAvanzamento(const QWidget *avanzamento) : m_sorde(QApplication::topLevelWidgets())
{
    m_sorde.removeIf(
        [avanzamento](const QWidget *finestra) { return finestra == avanzamento || finestra->isHidden(); });
    qApp->installEventFilter(this);
}

bool SoloAvanzamento::eventFilter(QObject *destinatario, QEvent *evento)
{
    const bool chiusura = evento->type() == QEvent::Close && evento->spontaneous();
    if (!evento->isInputEvent() && evento->type() != QEvent::Shortcut && !chiusura)
        return false;
    while (destinatario && !destinatario->isWidgetType()) // an action or a shortcut
        destinatario = destinatario->parent();
    // Windows opened later are not in the list and still take input.
    if (!destinatario || !m_sorde.contains(static_cast<QWidget *>(destinatario)->window()))
        return false;
    // A swallowed close must be ignored as well, or Qt would go on to close the window.
    evento->setAccepted(!chiusura);
    return true;
}
