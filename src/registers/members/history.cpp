/*
 * Keeps the numbered address rows of a member in tb_indirizzo. New rows go at the end, and both
 * ways of deleting run rinumera before the transaction is confirmed, so that progressivo runs 1,
 * 2, 3 again.
 */
#include "registers/members/history.h"

namespace {

// In ascending order, so that no number is taken twice on the way.
void rinumera(Database &db, int cdMatr)
{
    int numero = 0;
    for (const Record &riga :
         db.tutte(u"SELECT rowid FROM tb_indirizzo WHERE cd_matr = ? ORDER BY progressivo"_s, cdMatr))
        db.esegui(u"UPDATE tb_indirizzo SET progressivo = ? WHERE rowid = ?"_s, ++numero, riga.lungo(0));
}

} // namespace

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
        // IS instead of = lets a null dt_cambio or ds_ind match a null, which = would not do. A
        // row whose values have changed since righe was read is not deleted, and the throw comes
        // before conferma().
        if (!db.esegui(u"DELETE FROM tb_indirizzo WHERE rowid = ? AND cd_matr = ? AND dt_cambio IS ? AND ds_ind IS ?"_s,
                       riga.valore(u"riga"), cdMatr, riga.valore(u"dt_cambio"), riga.valore(u"ds_ind")))
            throw Errore(u"La variazione è stata cancellata da un altro utente!"_s);
    }
    rinumera(db, cdMatr);
    transazione.conferma();
}

void StoricoRecapiti::eliminaIndirizzi(Database &db, int cdMatr)
{
    Transazione transazione(db);
    db.esegui(u"DELETE FROM tb_indirizzo WHERE cd_matr = ? AND tipo IN ('A', 'R', 'S')"_s, cdMatr);
    rinumera(db, cdMatr);
    transazione.conferma();
}
