#pragma once

#include "ui/layout.h"

#include <QStatusTipEvent>

namespace Etichette {

// The line of a window that tells what the control under the mouse does: its status tip.
class RigaDiAiuto : public Scritta
{
public:
    explicit RigaDiAiuto(QWidget *finestra)
    {
        setObjectName(u"descrivi"_s);
        setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
        finestra->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *, QEvent *evento) override
    {
        if (evento->type() != QEvent::StatusTip)
            return false;
        setText(static_cast<QStatusTipEvent *>(evento)->tip());
        return true;
    }
};

template<class C> C *conAiuto(const QString &aiuto, C *controllo)
{
    controllo->setStatusTip(aiuto);
    return controllo;
}

} // namespace Etichette
