#pragma once

#include "protocol/service/entry.h"
#include "ui/grid.h"
#include "ui/layout.h"

namespace Protocollo {

// Who registered an entry, what was changed in it, and what was done with it.
class PannelloInfo : public QWidget
{
public:
    PannelloInfo();
    void mostra(Database &db, const Voce &voce, bool conAttivita);

private:
    Scritta *m_autore = conNome(u"lblInfo"_s, new Scritta);
    Griglia *m_modifiche;
    Griglia *m_attivita;
};

} // namespace Protocollo
