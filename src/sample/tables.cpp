/*
 * Fills the small lookup tables for courts, means of dispatch and protocol subjects with fixed
 * ids.
 */
#include "sample/site.h"

// What an office enters for itself, invented for this one.
void aggiungiTabelle(Cantiere &cantiere)
{
    // A subject's id_padre refers to an id of the same table: 'Verifiche' lies under 2,
    // 'Iscritti'.
    cantiere.db.eseguiTutti(
        u"INSERT INTO tribunale (codice_trib, ds_tribunale) VALUES (0, '-'), (1, 'BOLOGNA');"
        "INSERT INTO mezzi_spedizione (id, descr) VALUES (0, '-'), (1, 'PEC'), (2, 'E-mail'), (3, 'Posta ordinaria'), "
        "(4, 'Raccomandata A.R.'), (5, 'A mano');"
        "INSERT INTO prot_contenuti (id, descr, id_padre) VALUES (1, 'Affari generali', NULL), (2, 'Iscritti', NULL), "
        "(3, 'Quote', NULL), (4, 'Terne e incarichi', NULL), (5, 'Amministrazione', NULL), (6, 'Verifiche', 2);"_s);
}
