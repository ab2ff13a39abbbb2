#pragma once

#include "platform/database/database.h"

// The dated changes of a member's addresses: S studio, A residence (R from the online service), E e-mail, P certified
// e-mail, G the one of the RegIndE. Each row holds the new address; all kinds are numbered together, 1, 2, 3 ...
namespace StoricoRecapiti {

inline const QString indirizzi =
    u"SELECT rowid AS riga, progressivo, dt_cambio, CASE tipo WHEN 'S' THEN 'Studio ' ELSE 'Residenza' END AS "
    u"variazione, "
    "ds_ind, ds_comune, ds_cap, cd_prov, nr_tel, nr_fax, ds_note "
    "FROM tb_indirizzo WHERE cd_matr = ? AND tipo IN ('A', 'R', 'S') ORDER BY progressivo"_s;

inline const QString posta =
    u"SELECT dt_cambio, CASE tipo WHEN 'E' THEN ds_email_pec END AS email, "
    "CASE tipo WHEN 'P' THEN ds_email_pec END AS pec, CASE tipo WHEN 'G' THEN ds_email_pec END AS reginde, ds_note "
    "FROM tb_indirizzo WHERE cd_matr = ? AND tipo IN ('E', 'P', 'G') ORDER BY progressivo"_s;

// The same from the outside database that one customer keeps, attached as "sincro".
inline const QString postaSincro =
    u"SELECT DISTINCT COALESCE(DataModifica, DataAggiornamento) AS dt_cambio, Email AS email, Pec AS pec, "
    "PecRegIndE AS reginde, NULL AS ds_note FROM sincro.Anagrafiche "
    "WHERE Stato = 'E' AND Codice = ? AND (COALESCE(Email, '') <> '' OR COALESCE(Pec, '') <> '')"_s;

// Whether changed columns of the member's row are part of this address, as far as the history keeps it.
bool cambiato(QStringView tipo, const QVariantMap &cambiati);

// A change of an address, or of the column that holds an e-mail address.
struct Variazione
{
    QString tipo;
    QDate data;
    QString colonna = {};
    QString note = {};
};
// From the member's row as it was and as it is now. What he had before is written too, undated, where the history lacks
// it: with the first change the address of his application would be lost.
void registra(Database &db, const Record &prima, const Record &dopo, const Variazione &variazione);
void aggiungi(Database &db, int cdMatr, QVariantMap valori);
// Rows of the list above. Throws when one of them is no longer there: another workstation has deleted it.
void elimina(Database &db, int cdMatr, const std::vector<Record> &righe);
// Only the addresses: e-mail is another list.
void eliminaIndirizzi(Database &db, int cdMatr);

} // namespace StoricoRecapiti
