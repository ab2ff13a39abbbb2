#pragma once

#include "mail/sender/queue.h"

class QWidget;

namespace Spedizione {

// The sending window, to those who hand it a list while it is open.
class InAttesaDiElenchi
{
public:
    virtual void CaricaDati(QChar canale) = 0;

protected:
    ~InAttesaDiElenchi() = default;
};

// After Coda::consegna: opens the sending window on the list. Where that is the program's main window, it loads the
// list.
void mostraConsegna(const Sessione &sessione, QChar canale, QWidget *padre, const ReportDaAllegare &report = {});

} // namespace Spedizione
