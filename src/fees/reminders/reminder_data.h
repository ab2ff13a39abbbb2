#pragma once

#include "core/session.h"

namespace Quote {

// What all reminders of a batch have in common.
struct LottoSolleciti
{
    bool anniRaggruppati = false;
    QDate dataDocumento;
    QString protocollo;
    int primoNumero = 0; // 0 leaves them without a number
};

// The table "Elenco". The offices' own templates rely on the names and the order of its columns.
struct DatiSolleciti
{
    QStringList colonne;
    std::vector<QStringList> righe;
};
// A row for each of these rows of the defaulters' list, unless his record is gone.
DatiSolleciti datiSolleciti(const Sessione &sessione, const std::vector<Record> &morosi, const LottoSolleciti &lotto);

void ExportExcel(const DatiSolleciti &dati, const QString &percorso);

} // namespace Quote
