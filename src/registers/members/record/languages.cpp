/*
 * Adds a language after the member's last one and removes one by its number, closing the gap in
 * the same transaction.
 */
#include "registers/members/record/languages.h"

#include "platform/database/row_update.h"

void Lingue::aggiungi(Database &db, int cdMatr, int lingua, int grado)
{
    Transazione transazione(db);
    // MAX without GROUP BY gives one row even for a member without languages, so the first gets 1.
    db.esegui(u"INSERT INTO lingue_rag (cd_matr, progressivo, cd_lingua, codice_grado) "
              "SELECT ?, COALESCE(MAX(progressivo), 0) + 1, ?, ? FROM lingue_rag WHERE cd_matr = ?"_s,
              cdMatr, lingua, grado, cdMatr);
    transazione.conferma();
}

void Lingue::elimina(Database &db, int cdMatr, int progressivo)
{
    Transazione transazione(db);
    db.esegui(u"DELETE FROM lingue_rag WHERE cd_matr = ? AND progressivo = ?"_s, cdMatr, progressivo);
    rinumera(db, u"lingue_rag"_s, {u"cd_matr = ?"_s, {cdMatr}});
    transazione.conferma();
}
