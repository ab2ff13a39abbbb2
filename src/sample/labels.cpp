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
    db.esegui(u"INSERT INTO tb_tesserini_setup (Classe, Tipo, Visualizza, MargineSin, MargineSup, NomeCampo, "
              "Descrizione, FontName, FontSize, FontBold) "
              "SELECT classe.column1, riga.column1, 1, 4, riga.column2, riga.column3, "
              "iif(riga.column1 = 'Descrizione', riga.column3, NULL), 'Arial', riga.column4, riga.column5 "
              "FROM (VALUES ('C'), ('P')) AS classe, (VALUES ('Descrizione', 5, 'Tesserino di riconoscimento', 8, 1), "
              "('Campo', 33, 'cognome_nome', 10, 1), ('Campo', 38.5, 'dati_nascita', 7, 0), "
              "('Campo', 42.5, 'cd_fiscale', 7, 0), ('Campo', 46.5, 'dati_tesserino', 7, 0)) AS riga"_s);
}

} // namespace

void aggiungiEtichetteETesserini(Database &db, QDate oggi)
{
    Transazione transazione(db);
    aggiungiPrenotazioni(db, oggi);
    aggiungiTesserini(db, oggi);
    transazione.conferma();
}
