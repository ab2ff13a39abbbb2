/*
 * Writes sample online changes straight into two tables with two INSERT statements. The first
 * turns the first three members in state IS, in order of cd_matr, into changes numbered 1 to 3.
 * The second joins back to those new rows and gives each change its addresses, so it must run
 * after the first.
 */
#include "sample/site.h"

// Three members have a new e-mail address; the second has also moved his office, and the third is put off.
void aggiungiVariazioniInLinea(Cantiere &cantiere)
{
    Database &db = cantiere.db;
    // The row number n decides the special cases: 2 carries the note, 3 has state S. The flags
    // become letters by position: fl_recapito 1 gives S, 2 gives R and 0 gives NULL through
    // NULLIF, while fl_spedizione 0, 1 or 2 gives E, F or P.
    db.esegui(
        u"INSERT INTO SorvaneAnagrafica (IdAggiornamento, DataAggiornamento, Stato, IDANAGRAFICA, CDMATR, CLASSE, "
        "COGNOME, NOME, CODICEFISCALE, DATANASCITA, LUOGONASCITA, PROVINCIANASCITA, STATONASCITA, SESSO, "
        "PARTITAIVA, EMAIL, EMAIL2, LEGALMAIL, SITOWEB, CODTIPOINDIRIZZOPREDEFINITO, CODTIPORECAPITOPREDEFINITO, "
        "NOTEPERSEGRETERIA) SELECT n, datetime(?, '-2 days', '+9 hours'), IIF(n = 3, 'S', 'N'), cd_matr, cd_matr, "
        "'C', ds_cognome, ds_nome, cd_fiscale, dt_nascita, ds_luogo_nascita, cd_sg_prov_nascita, cd_sta_nascita, "
        "cd_sesso, cd_partita_iva, 'studio' || cd_matr || '@example.org', ds_internet2, ds_legalmail, ds_sitoweb, "
        "substr('SR', NULLIF(fl_recapito, '0'), 1), substr('EFP', fl_spedizione + 1, 1), "
        "IIF(n = 2, 'Dal mese prossimo ricevo nel nuovo studio.', NULL) FROM (SELECT row_number() OVER "
        "(ORDER BY cd_matr) AS n, * FROM ragioniere WHERE cd_stato_attuale = 'IS' ORDER BY cd_matr LIMIT 3)"_s,
        cantiere.misura.oggi);
    // Two rows for each change, S from the studio columns and R from the home columns. Both halves
    // of the UNION must list the same columns in the same order, hence the NULL in place of PRESSO
    // for R.
    db.esegui(u"INSERT INTO SorvaneIndirizzo (IdAggiornamento, IDANAGRAFICA, CODTIPOINDIRIZZO, INDIRIZZO, CAP, COMUNE, "
              "PROVINCIA, TEL1, FAX1, TEL2, PRESSO) SELECT IdAggiornamento, CDMATR, 'S', "
              "IIF(IdAggiornamento = 2, 'VIA DELLE LAME, 41', ds_ind_studio), cd_cap_studio, ds_comune_studio, "
              "cd_sg_prov_studio, nr_tl_studio, nr_fax_studio, nr_tl_studio2, ds_presso_studio FROM SorvaneAnagrafica "
              "JOIN ragioniere ON cd_matr = CDMATR "
              "UNION ALL SELECT IdAggiornamento, CDMATR, 'R', ds_ind_res, cd_cap_res, ds_comune_res, cd_sg_prov_res, "
              "nr_tl_res, nr_fax_res, nr_tl_res2, NULL FROM SorvaneAnagrafica JOIN ragioniere ON cd_matr = CDMATR"_s);
}
