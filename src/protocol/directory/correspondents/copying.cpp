/*
 * Describes four registers as data and copies rows from them into prot_corrispondenti. Each copied
 * row keeps its origin in travaso, the register's letter followed by the key there, for example
 * G12; daCopiare and copia both use it to pass over what has come in before. The letter is needed
 * because two registers may use the same key.
 */
#include "protocol/directory/correspondents/copying.h"

namespace Corrispondenti {

const Archivio &Archivio::ParametriArchivio(const QString &lettera)
{
    static const QString sede = u"ds_indirizzo cd_cap ds_localita cd_provincia nr_telefono nr_fax ds_internet"_s;
    static const std::vector<Archivio> archivi{
        {u"G"_s, u"Gruppi di Lavoro"_s, u"gruppi"_s, u"cd_gruppo"_s, u"ds_descrizione"_s, sede},
        {u"A"_s, u"Studi Associati"_s, u"associati"_s, u"cd_gruppo"_s, u"ds_descrizione"_s,
         sede + u" ds_legalmail cd_fiscale cd_iva"_s},
        {u"S"_s, u"Esterni"_s, u"simpatizzante"_s, u"cd_matr"_s,
         u"trim(COALESCE(ds_cognome, '') || ' ' || COALESCE(ds_nome, ''))"_s,
         u"ds_indirizzo_St cd_cap_St ds_localita_St cd_provincia_St nr_telefono_St nr_fax_St ds_internet ds_legalmail "
         "cd_fiscale cd_iva"_s},
        {u"E"_s, u"Enti"_s, u"enti"_s, u"cd_ente"_s, u"ds_ente"_s,
         u"ds_ind cd_cap ds_comune cd_sg_prov nr_tel1 nr_fax ind_internet ds_legalmail cd_fiscale cd_partita_iva"_s}};
    const auto trovato = std::ranges::find(archivi, lettera, &Archivio::lettera);
    if (trovato == archivi.end())
        throw std::logic_error((u"Archivio sconosciuto: "_s + lettera).toStdString());
    return *trovato;
}

Condizione Archivio::daCopiare() const
{
    // The test for NULL in the inner query matters: a single NULL in the list of NOT IN would keep
    // the condition from ever being true, and no row would be offered.
    return {u"SELECT %1 AS chiave, %2 AS nome FROM %3 "
            "WHERE NOT EXISTS (SELECT 1 FROM prot_corrispondenti WHERE denominazione = %2) "
            "AND ? || %1 NOT IN (SELECT travaso FROM prot_corrispondenti WHERE travaso IS NOT NULL) "
            "ORDER BY nome COLLATE NOCASE"_s.arg(chiave, nome, tabella),
            {lettera}};
}

void Archivio::copia(Database &db, const QVariantList &chiavi) const
{
    const QStringList origini = recapiti.split(u' ');
    // Source and target columns are paired by position, so recapiti must keep this order. G has 7
    // columns and stops at the e-mail, the others have 10.
    const QStringList colonne =
        u"indirizzo cap citta provincia telefono fax \"e-mail\" pec cd_fiscale cd_partita_iva"_s.split(u' ').first(
            origini.size());
    // Another workstation may have copied the row meanwhile.
    const QString sql = u"INSERT INTO prot_corrispondenti (id, travaso, denominazione, %1) "
                        "SELECT (SELECT MAX(COALESCE(MAX(id), 0), 0) + 1 FROM prot_corrispondenti), ?1, "
                        "COALESCE(%2, ''), COALESCE(%3, '') FROM %4 WHERE %5 = ?2 "
                        "AND NOT EXISTS (SELECT 1 FROM prot_corrispondenti WHERE travaso = ?1)"_s.arg(
                            colonne.join(u", "), nome, origini.join(u", ''), COALESCE("), tabella, chiave);
    Transazione transazione(db);
    // One statement for each row, so MAX(id) + 1 already sees the row inserted before.
    for (const QVariant &scelta : chiavi)
        db.esegui(sql, QString(lettera + scelta.toString()), scelta);
    transazione.conferma();
}

} // namespace Corrispondenti
