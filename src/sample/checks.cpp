#include "sample/site.h"

// The newest registrations rest on self-certification: some wait for their notices, some for the answers.
void aggiungiAutocertificazioni(Cantiere &cantiere)
{
    const QString tribunale = cantiere.db.valore(u"SELECT tribunale FROM casellari_giudiziali"_s).toString();
    cantiere.db.esegui(u"INSERT INTO allegati_albo (cd_matr, nr_protocollo, allegato_0, allegato_1, allegato_2, "
                       u"allegato_3, allegato_4, "
                       "titolo_studio, abilitazione, tribunale) SELECT cd_matr, cd_matr, 1, 1, 1, 1, cd_matr % 2, "
                       "'UNIVERSITÀ DEGLI STUDI', 'I.T.I. DEL PORTO', ? FROM ragioniere WHERE cd_stato_attuale = 'IS' "
                       "ORDER BY dt_iscrizione DESC LIMIT 6"_s,
                       tribunale);
    cantiere.db.esegui(u"UPDATE allegati_albo SET dt_notifica_0 = ?1, dt_notifica_1 = ?1, dt_notifica_2 = ?1, "
                       "dt_notifica_3 = ?1, dt_notifica_4 = IIF(allegato_4, ?1, NULL), notifiche_inviate = 1 "
                       "WHERE rowid > 4"_s,
                       cantiere.misura.oggi.addDays(-10));
    cantiere.db.esegui(
        u"INSERT INTO allegati_prat (cd_matr, nr_protocollo, allegato_0, allegato_1, allegato_2, titolo_studio, "
        "tribunale) SELECT cd_matr, cd_matr, 1, 1, 1, 'I.T.G. DELLE TORRI', ? FROM praticante "
        "WHERE cd_stato_corr = 'IS' AND cd_matr > 0 ORDER BY dt_iscrizione DESC LIMIT 3"_s,
        tribunale);
}
