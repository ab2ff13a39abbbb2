/*
 * Keeps unit costs in costi_ufficio, where reading an unknown name also stores the default, so
 * that the row exists from then on.
 */
#include "mail/sender/office_costs.h"

Euro CostiUfficio::leggi(Database &db, const QString &nome, Euro predefinito, const QString &descrizione)
{
    if (const auto costo = db.primaRiga(u"SELECT ValoreEuro FROM costi_ufficio WHERE Nome = ?"_s, nome))
        return costo->euro(0);
    salva(db, nome, predefinito, descrizione);
    return predefinito;
}

void CostiUfficio::salva(Database &db, const QString &nome, Euro importo, const QString &descrizione)
{
    // Nome is the conflict key: a known name has its amount and description overwritten.
    db.esegui(u"INSERT INTO costi_ufficio (Nome, ValoreEuro, descrizione) VALUES (?, ?, ?) "
              "ON CONFLICT (Nome) DO UPDATE SET ValoreEuro = excluded.ValoreEuro, descrizione = excluded.descrizione"_s,
              nome, importo, descrizione);
}
