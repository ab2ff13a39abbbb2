/*
 * Shows itself once built and runs the queued events before it goes, so that clicks made meanwhile
 * still meet the block.
 */
#include "ui/waiting_notice.h"

#include "ui/layout.h"

AvvisoAttesa::AvvisoAttesa(const QString &testo, QWidget *padre) : QDialog(padre)
{
    setWindowTitle(u"Attendere"_s);
    setWindowModality(Qt::ApplicationModal);
    disponi(this, Colonna{new Scritta(testo)});
    layout()->setContentsMargins(24, 24, 24, 24);
    show();
}

AvvisoAttesa::~AvvisoAttesa()
{
    QCoreApplication::processEvents(); // while it still blocks the other windows
}
