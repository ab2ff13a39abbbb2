#pragma once

#include "core/session.h"

// The outside bodies and firms that the order deals with: class E, table enti.
namespace Enti {

// Those whose columns contain these texts, ordered by a column; the key also AS cd_matr.
Condizione elenco(const QMap<QString, QString> &filtri, const QString &ordine);

// With its notifications and booked labels, and out of the practices that it is a partner of.
void elimina(const Sessione &sessione, int chiave);

void esporta(Database &db, const QVariantList &chiavi, const QString &percorso); // in this order

} // namespace Enti
