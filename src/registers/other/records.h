#pragma once

#include "core/session.h"
#include "platform/values/format.h"

// What the records of external persons (class S), bodies (E), practices (A) and work groups (G) have in common.
namespace AltriRegistri {

std::optional<Record> leggi(Database &db, QStringView classe, int chiave);
// A new record under a new key, or the changed columns of the one that was read. Returns the key.
int scrivi(Database &db, QStringView classe, std::optional<Record> &letto, QVariantMap valori);
// Refuses the name that is being given when another has it, in whatever capitals.
void esigiNomeNuovo(Database &db, QStringView classe, const std::optional<Record> &letto, const QVariantMap &valori,
                    const QString &rifiuto);
// What a column will hold once these values are written.
QVariant dopo(const std::optional<Record> &letto, const QVariantMap &valori, const QString &colonna);

inline const QString testoSpedizione =
    u"CASE fl_spedizione WHEN '0' THEN 'Email' WHEN '1' THEN 'Fax' WHEN '2' THEN 'Posta' END"_s;

// The rows of a query as the one sheet of a workbook, under the names of its columns; those not listed are texts.
void esporta(Database &db, const Condizione &righe, const QString &percorso, const QString &foglio,
             const QHash<QString, Formato> &formati = {});

} // namespace AltriRegistri
