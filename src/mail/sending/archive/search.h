#pragma once

#include "core/session.h"

namespace Spedizione {

struct RicercaInviati
{
    QString nome; // how the recipient's begins
    QString oggetto; // somewhere in it
    bool ancheNelContenuto = false;
    QDate dal;
    QDate al;
    QString diUtente; // only what he has sent
};

// A row for each recipient of the e-mail and certified mail that was sent, oldest first. The texts stay behind.
Condizione CercaInviati(const RicercaInviati &ricerca);
// The same with the texts, as a workbook.
void esportaInviati(Database &posta, const RicercaInviati &ricerca, const QString &percorso);

} // namespace Spedizione
