#include "ui/overtyping.h"

namespace {

class TuttoScelto : public QObject
{
public:
    // The text of a spin box leaves the focus to the whole.
    explicit TuttoScelto(QLineEdit *campo) : QObject(campo), m_campo(campo)
    {
        (campo->focusProxy() ? campo->focusProxy() : campo)->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *, QEvent *evento) override
    {
        if (evento->type() != QEvent::FocusIn)
            return false;
        const Qt::FocusReason motivo = static_cast<QFocusEvent *>(evento)->reason();
        if (motivo == Qt::MouseFocusReason)
            QTimer::singleShot(0, m_campo, &QLineEdit::selectAll); // the click has yet to place its cursor
        else if (motivo == Qt::ActiveWindowFocusReason && !m_campo->isModified())
            m_campo->selectAll();
        return false;
    }

private:
    QLineEdit *const m_campo;
};

} // namespace

void scegliTuttoEntrando(QLineEdit *campo)
{
    new TuttoScelto(campo);
}
