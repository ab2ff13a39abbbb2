/*
 * Adds and removes the languages of a member in lingue_rag, each in one transaction; adding takes
 * the highest number plus one, and deleting renumbers what is left.
 */
#include "registers/members/languages.h"

void Lingue::aggiungi(Database &db, int cdMatr, int lingua, int grado)
{
    Transazione transazione(db);
    db.esegui(u"INSERT INTO lingue_rag (cd_matr, progressivo, cd_lingua, codice_grado) "
              "SELECT ?, COALESCE(MAX(progressivo), 0) + 1, ?, ? FROM lingue_rag WHERE cd_matr = ?"_s,
              cdMatr, lingua, grado, cdMatr);
    transazione.conferma();
}

void Lingue::elimina(Database &db, int cdMatr, int progressivo)
{
    Transazione transazione(db);
    db.esegui(u"DELETE FROM lingue_rag WHERE cd_matr = ? AND progressivo = ?"_s, cdMatr, progressivo);
    // In ascending order, so that no number is taken twice on the way.
    int numero = 0;
    for (const Record &riga :
         db.tutte(u"SELECT progressivo FROM lingue_rag WHERE cd_matr = ? ORDER BY progressivo"_s, cdMatr)) {
        // With 1, 3 and 4 left after 2 was deleted, 1 stays, 3 becomes 2 and 4 becomes 3.
        db.esegui(u"UPDATE lingue_rag SET progressivo = ? WHERE cd_matr = ? AND progressivo = ?"_s, ++numero, cdMatr,
                  riga.intero(0));
    }
    transazione.conferma();
}
