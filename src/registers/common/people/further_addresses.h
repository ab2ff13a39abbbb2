#pragma once

#include "core/session.h"

// The further postal addresses of a person of any class, numbered within the person. At most one is his mailing
// address.
namespace AltriRecapiti {

// The grid's rows: "riga" is what an address is called by here, since another workstation may renumber them.
inline const QString elenco =
    u"SELECT rowid AS riga, CASE WHEN flg_invio_corr THEN 'SI' END AS corrispondenza, ds_presso, ds_indirizzo, cd_cap, "
    "ds_localita, cd_provincia, nr_telefono, nr_fax, progressivo_recapito "
    "FROM altri_recapiti WHERE cd_classe = ? AND cd_matr = ? ORDER BY progressivo_recapito"_s;

// An address, "riga" included. Those below throw when it is gone or has become another one meanwhile.
std::optional<Record> cerca(Database &db, qint64 riga);

// The new row, or nothing when the person has this street and locality already.
std::optional<qint64> aggiungi(const Sessione &sessione, const QString &classe, int chiave, const QVariantMap &valori);
void modifica(const Sessione &sessione, Record &recapito, const QVariantMap &cambiati);
// The person's other addresses are numbered 1, 2, 3 ... again, wherever their numbers are kept.
void elimina(const Sessione &sessione, const Record &recapito);
// Makes the address the mailing address, or takes the mark away when it has it: the place chosen in the person's record
// waits until there is none. False when that record is gone.
bool scambiaPrincipale(const Sessione &sessione, const Record &recapito);
// With a save of the record: who has chosen an address there gets his post at none of these.
void seguiScelta(Database &db, const QString &classe, int chiave, const QVariantMap &cambiati);

} // namespace AltriRecapiti
