/*
 * Finds which of the given members have died and tells the user about them. tra does the lookup,
 * traScelti adds the exception for a choice made up only of deceased members, and nomina shows the
 * names.
 */
#include "registers/lists/deceased.h"

#include "platform/values/short_list.h"
#include "registers/common/people/member.h"

QMap<int, QString> Deceduti::tra(Database &db, const QVariantList &membri)
{
    QMap<int, QString> deceduti;
    // The keys travel as one JSON list, so a single placeholder serves any number of members.
    for (const Riga &riga : db.righe(u"SELECT cd_matr, ds_cognome || ' ' || COALESCE(ds_nome, '') FROM ragioniere "
                                     "WHERE %1 AND cd_matr IN (SELECT value FROM json_each(?))"_s.arg(sqlDeceduto()),
                                     comeElenco(membri)))
        deceduti[riga.intero(0)] = riga.testo(1);
    return deceduti;
}

QMap<int, QString> Deceduti::traScelti(Database &db, const QVariantList &membri)
{
    const QMap<int, QString> deceduti = tra(db, membri);
    // If one of two members has died, that one is returned; if both have, or the list is empty,
    // nothing is.
    const bool tutti = std::ranges::all_of(membri, [&](const QVariant &uno) { return deceduti.contains(uno.toInt()); });
    return tutti ? QMap<int, QString>() : deceduti;
}

void Deceduti::nomina(const Sessione &sessione, const QMap<int, QString> &deceduti)
{
    if (!deceduti.isEmpty())
        sessione.dialogo.mostra(u"Non si scrive a chi è deceduto:\n"_s + elencoBreve(deceduti.values()), Icona::Avviso);
}
