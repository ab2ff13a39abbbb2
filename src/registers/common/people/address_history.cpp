#include "registers/common/people/address_history.h"

#include "platform/database/row_update.h"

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
