#include "registers/common/people/address_history.h"

#include "platform/database/row_update.h"

namespace {

// Its columns, and those of the member's row that they come from.
const std::vector<std::pair<QString, QString>> studio{{u"ds_presso_studio"_s, u"ds_presso_studio"_s},
                                                      {u"ds_ind"_s, u"ds_ind_studio"_s},
                                                      {u"ds_comune"_s, u"ds_comune_studio"_s},
                                                      {u"ds_cap"_s, u"cd_cap_studio"_s},
                                                      {u"cd_prov"_s, u"cd_sg_prov_studio"_s},
                                                      {u"nr_tel"_s, u"nr_tl_studio"_s},
                                                      {u"nr_fax"_s, u"nr_fax_studio"_s}};
const std::vector<std::pair<QString, QString>> residenza{
    {u"ds_ind"_s, u"ds_ind_res"_s},      {u"ds_comune"_s, u"ds_comune_res"_s}, {u"ds_cap"_s, u"cd_cap_res"_s},
    {u"cd_prov"_s, u"cd_sg_prov_res"_s}, {u"nr_tel"_s, u"nr_tl_res"_s},        {u"nr_fax"_s, u"nr_fax_res"_s}};

const std::vector<std::pair<QString, QString>> &colonne(QStringView tipo)
{
    return tipo == u"S" ? studio : residenza;
}

QVariantMap riga(const Record &iscritto, const StoricoRecapiti::Variazione &variazione)
{
    QVariantMap valori{{u"tipo"_s, variazione.tipo}};
    if (!variazione.colonna.isEmpty())
        valori[u"ds_email_pec"_s] = iscritto.valore(variazione.colonna);
    else
        for (const auto &[sua, colonna] : colonne(variazione.tipo))
            valori[sua] = iscritto.valore(colonna);
    return valori;
}

bool manca(Database &db, int cdMatr, const QVariantMap &vecchio, const QVariantMap &nuovo)
{
    const auto dove = [](const QVariantMap &riga) {
        QVariantList parti;
        for (const QString &colonna : {u"ds_ind"_s, u"ds_comune"_s, u"ds_email_pec"_s})
            parti << u""_s + riga[colonna].toString();
        return parti;
    };
    return dove(vecchio) != dove(nuovo) && dove(vecchio) != dove({})
           && !db.esiste(u"SELECT 1 FROM tb_indirizzo WHERE cd_matr = ? AND REPLACE(tipo, 'R', 'A') = "
                         "REPLACE(?, 'R', 'A') AND (COALESCE(ds_ind, ''), COALESCE(ds_comune, ''), "
                         "COALESCE(ds_email_pec, '')) = (?, ?, ?)"_s,
                         cdMatr, vecchio[u"tipo"_s], dove(vecchio));
}

} // namespace

bool StoricoRecapiti::cambiato(QStringView tipo, const QVariantMap &cambiati)
{
    return std::ranges::any_of(colonne(tipo), [&](const auto &colonna) { return cambiati.contains(colonna.second); });
}

void StoricoRecapiti::registra(Database &db, const Record &prima, const Record &dopo, const Variazione &variazione)
{
    const int cdMatr = dopo.intero(u"cd_matr");
    const QVariantMap vecchio = riga(prima, variazione);
    QVariantMap nuovo = riga(dopo, variazione);
    Transazione transazione(db);
    if (manca(db, cdMatr, vecchio, nuovo))
        aggiungi(db, cdMatr, vecchio);
    nuovo.insert({{u"dt_cambio"_s, variazione.data}, {u"ds_note"_s, testoONull(variazione.note)}});
    aggiungi(db, cdMatr, nuovo);
    transazione.conferma();
}

void StoricoRecapiti::aggiungi(Database &db, int cdMatr, QVariantMap valori)
{
    Transazione transazione(db);
    valori[u"cd_matr"_s] = cdMatr;
    valori[u"progressivo"_s] =
        db.valore(u"SELECT COALESCE(MAX(progressivo), 0) + 1 FROM tb_indirizzo WHERE cd_matr = ?"_s, cdMatr);
    db.inserisci(u"tb_indirizzo"_s, valori);
    transazione.conferma();
}

void StoricoRecapiti::elimina(Database &db, int cdMatr, const std::vector<Record> &righe)
{
    Transazione transazione(db);
    for (const Record &riga : righe) {
        if (!db.esegui(u"DELETE FROM tb_indirizzo WHERE rowid = ? AND cd_matr = ? AND dt_cambio IS ? AND ds_ind IS ?"_s,
                       riga.valore(u"riga"), cdMatr, riga.valore(u"dt_cambio"), riga.valore(u"ds_ind")))
            throw Errore(u"La variazione è stata cancellata da un altro utente!"_s);
    }
    rinumera(db, u"tb_indirizzo"_s, {u"cd_matr = ?"_s, {cdMatr}});
    transazione.conferma();
}

void StoricoRecapiti::eliminaIndirizzi(Database &db, int cdMatr)
{
    Transazione transazione(db);
    db.esegui(u"DELETE FROM tb_indirizzo WHERE cd_matr = ? AND tipo IN ('A', 'R', 'S')"_s, cdMatr);
    rinumera(db, u"tb_indirizzo"_s, {u"cd_matr = ?"_s, {cdMatr}});
    transazione.conferma();
}
