/*
 * Fills ds_cognome_ric from the surname in normalised letters, for one member or, with key 0, for
 * all.
 */
#include "registers/common/people/search_surname.h"

#include "platform/values/texts.h"

void CognomeRicerca::aggiorna(Database &db, int cdMatr)
{
    const QString suo = cdMatr ? u" WHERE cd_matr = ?"_s : QString();
    for (const Record &membro : db.tutte(u"SELECT cd_matr, ds_cognome, ds_cognome_ric FROM ragioniere"_s + suo,
                                         cdMatr ? QVariantList{cdMatr} : QVariantList())) {
        // Rows that are already right are not written, so a run over everybody touches few.
        if (const QString lettere = Testi::normalizzaLettere(membro.testo(1)); lettere != membro.testo(2))
            db.esegui(u"UPDATE ragioniere SET ds_cognome_ric = ? WHERE cd_matr = ?"_s, lettere, membro.intero(0));
    }
}
