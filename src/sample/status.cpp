/*
 * Works out where each member stands from the history in status_ragioniere: the newest event for
 * each member and list goes into stato_attuale, and from there into the state columns of
 * ragioniere.
 */
#include "sample/site.h"

void derivaStato(Cantiere &cantiere)
{
    // A suspension that ended on 10 March becomes 'RS' dated 11 March when oggi is the 16th; one
    // that ends on the 16th itself still stands.
    const QDate oggi = cantiere.misura.oggi;
    // A fixed-term suspension that has run out counts as ended.
    cantiere.db.esegui(
        u"INSERT INTO stato_attuale (cd_matr, fl_iscritto_elenco, nr_albo, nr_collegio, cd_tip_evento_al, "
        "cd_mot_evento_al, dt_evento_al, dt_evento_el) "
        "SELECT cd_matr, fl_iscritto_elenco, nr_albo, IIF(fl_iscritto_elenco, nr_elenco, nr_collegio), cd_tip_evento, "
        "IIF(dt_fine_sosp < ?, 'RS', cd_mot_evento), IIF(dt_fine_sosp < ?, date(dt_fine_sosp, '+1 day'), dt_evento), "
        "IIF(fl_iscritto_elenco, dt_evento, NULL) "
        "FROM (SELECT *, row_number() OVER (PARTITION BY cd_matr, fl_iscritto_elenco ORDER BY dt_evento DESC, "
        "status_ragioniere.rowid DESC) AS posto FROM status_ragioniere) WHERE posto = 1"_s,
        oggi, oggi);
    // The order matters: the first UPDATE sets fl_iscritto_elenco from the list's row, and the
    // second puts it back to 0 for a member whose other row is 'IS'.
    cantiere.db.eseguiTutti(
        u"UPDATE ragioniere SET cd_stato_elenco = IIF(cd_mot_evento_al = 'SO', 'SO', cd_tip_evento_al), "
        "fl_iscritto_elenco = cd_tip_evento_al = 'IS' "
        "FROM stato_attuale AS s WHERE s.cd_matr = ragioniere.cd_matr AND s.fl_iscritto_elenco = 1;"
        "UPDATE ragioniere SET cd_stato_attuale = IIF(cd_mot_evento_al = 'SO', 'SO', cd_tip_evento_al), "
        "fl_iscritto_elenco = IIF(cd_tip_evento_al = 'IS', 0, ragioniere.fl_iscritto_elenco) "
        "FROM stato_attuale AS s WHERE s.cd_matr = ragioniere.cd_matr AND s.fl_iscritto_elenco = 0;"_s);
}
