#include "registers/common/people/declared_data.h"

#include "platform/database/database.h"

void aggiornaDatiProfessionali(Database &db, int cdMatr)
{
    db.esegui(
        u"UPDATE ragioniere SET DatiProfessionali = (SELECT group_concat(DatiProf, ', ') FROM "
        "(SELECT DatiProf FROM dati_professionali_dich D WHERE D.cd_matr = ragioniere.cd_matr ORDER BY DatiProf)) "
        "WHERE ? = 0 OR cd_matr = ?"_s,
        cdMatr, cdMatr);
}
