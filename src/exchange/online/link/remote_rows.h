#pragma once

#include "exchange/online/link/service.h"

// Writing the service's rows.
namespace Sorvane {

using Valori = QVariantMap; // one row, by column

// A row of a query whose columns are named as they are to be written. An empty text stays one, and Null stays Null.
Valori valoriDi(const Record &riga, int daColonna = 0);
std::vector<Valori> valoriDi(const std::vector<Record> &righe);
QString maiNullo(const QString &testo); // a text that was never given would be written as Null
Valori con(Valori valori, const Valori &altri);

// When and by whom: InsData, InsUtente, InsComputer; ModData, ModUtente, ModComputer.
Valori firmaInserimento(const Sessione &sessione);
Valori firmaModifica(const Sessione &sessione);

// Rows with the same columns, and values that they all get, in as few statements as a server takes. Inside a
// transaction their error may come later, with the commit at the latest.
void inserisciTutte(Database &cnn, const QString &tabella, const std::vector<Valori> &righe, const Valori &comuni);
// The same for rows that are there: each names its own by the key, and the values of a column are of one kind. A row
// whose mark is set by then stays as it is.
void aggiornaTutte(Database &cnn, const QString &tabella, const QString &chiave, const QString &segno,
                   const std::vector<Valori> &righe, const Valori &comuni);

// The service's log. An error is reported, and the caller goes on.
enum class EsitoEvento { Terminata = 1, Eliminazione = 1000 };
void ScriviLogEvento(const Sessione &sessione, const clsSorvane &servizio, EsitoEvento esito,
                     std::optional<int> IdAnagrafica, const QString &testo);

// A member with all that hangs from him.
void EliminaAnagraficaRemota(const clsSorvane &servizio, int IDAnagrafica);

} // namespace Sorvane
