#pragma once

#include "fees/files/flows/flow_row.h"
#include "ui/grid.h"
#include "ui/layout.h"

// What frmQuoteRecuperoExt shows of tmpFlusso and of the flows recorded before.
namespace Quote {

// The rows that are not excluded: those in error, or all.
void mostraFlusso(Griglia &griglia, Database &db, TracciatoFlusso tracciato, bool errati);
Griglia *nuovaGrigliaFlusso(const QString &nome, bool errati);

Griglia *nuovaGrigliaElaborati();
void CaricaFlussiElaborati(Griglia &griglia, Database &db, int anno);

// Number and amount of all rows, and of the good, the faulty and the excluded ones.
class TotaliFlusso : public QWidget
{
public:
    TotaliFlusso();
    void mostra(Database &db) const;

private:
    std::vector<std::pair<QLabel *, QLabel *>> m_voci;
};

} // namespace Quote
