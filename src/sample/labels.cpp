#include "core/empty_register.h"
#include "sample/site.h"

namespace {

void aggiungiPrenotazioni(Database &db, QDate oggi)
{
    db.esegui(u"INSERT INTO etichette_prenotate (progressivo, classe, cd_matr, tipo_posta, data_sped, costo) "
              "SELECT row_number() OVER (), classe, chiave, tipo, ?, costo FROM ("
              "SELECT * FROM (SELECT 'C' AS classe, cd_matr AS chiave, 'AR' AS tipo, 620 AS costo FROM ragioniere "
              "WHERE cd_stato_attuale = 'IS' LIMIT 4) "
              "UNION ALL SELECT * FROM (SELECT 'P', cd_matr, 'OR', 60 FROM praticante WHERE cd_matr > 0 LIMIT 2) "
              "UNION ALL SELECT * FROM (SELECT 'E', cd_ente, 'OR', 60 FROM enti LIMIT 2))"_s,
              oggi);
}

void aggiungiTesserini(Database &db, QDate oggi)
{
    db.esegui(u"UPDATE collegio_provinciale SET IDCliente = 37, IDTipoOrdine = 5"_s);
    db.esegui(
        u"INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino, fl_consegnato) "
        "SELECT row_number() OVER (ORDER BY cd_matr), 'C', cd_matr, ?1, 1 FROM ragioniere "
        "WHERE cd_stato_attuale = 'IS' UNION ALL SELECT row_number() OVER (ORDER BY cd_matr), 'P', cd_matr, ?1, 1 "
        "FROM praticante WHERE cd_stato_corr = 'IS'"_s,
        oggi.addMonths(-2));
    disegnaTesserini(db);
}

} // namespace

void aggiungiEtichetteETesserini(Database &db, QDate oggi)
{
    Transazione transazione(db);
    aggiungiPrenotazioni(db, oggi);
    aggiungiTesserini(db, oggi);
    transazione.conferma();
}
