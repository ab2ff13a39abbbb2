#include "registers/other/bodies/bodies.h"

#include "platform/database/names.h"
#include "protocol/service/person_removal.h"
#include "registers/other/records.h"

Condizione Enti::elenco(const QMap<QString, QString> &filtri, const QString &ordine)
{
    Condizione sql{
        u"SELECT *, cd_ente AS cd_matr, %1 AS TxtSpedizione FROM enti WHERE 1"_s.arg(AltriRegistri::testoSpedizione),
        {}};
    for (const auto &[colonna, testo] : filtri.asKeyValueRange()) {
        if (!testo.isEmpty())
            sql += eAnche(nomeContiene(colonna, testo));
    }
    return sql + Condizione{u" ORDER BY %1, ds_ente"_s.arg(ordine), {}};
}

void Enti::elimina(const Sessione &sessione, int chiave)
{
    Transazione transazione(sessione.db);
    Anagrafiche::elimina(sessione, transazione, u"E", chiave);
}

void Enti::esporta(Database &db, const QVariantList &chiavi, const QString &percorso)
{
    const QString sql =
        u"SELECT cd_sg_ente AS Sigla, ds_intestazione AS Intestazione, ds_ente AS Denominazione, ds_ind AS Indirizzo, "
        "cd_cap AS Cap, ds_comune AS Localita, cd_sg_prov AS Provincia, nr_tel1 AS Telefono1, nr_tel2 AS Telefono2, "
        "nr_fax AS Fax, ind_internet AS Email, ds_legalmail AS Pec, ds_sitoweb AS Sitoweb, "
        "cd_fiscale AS CodiceFiscale, cd_partita_iva AS PartitaIVA, %1 AS Spedizione, ds_note AS Note "
        "FROM json_each(?) scelti JOIN enti ON cd_ente = scelti.value ORDER BY scelti.key"_s;
    AltriRegistri::esporta(db, {sql.arg(AltriRegistri::testoSpedizione), {comeElenco(chiavi)}}, percorso,
                           u"Destinatari"_s);
}
