/*
 * Copies the results of the print queries for this member into the letter, followed by the fields
 * of the college's officers. It runs before the other steps, so these values are the groundwork
 * that they may replace.
 */
#include "letters/single/member_letter.h"

#include "letters/engine/college_fields.h"
#include "prints/data/address_queries.h"
#include "prints/data/member_queries.h"
#include "prints/data/member_row.h"
#include "prints/data/study_queries.h"

void copiaRighe(LetteraInCorso &in)
{
    using namespace Stampe;
    const int chiave = in.dati.chiave;
    // The values travel beside the SQL text and are not spliced into it.
    const auto copia = [&in](const Condizione &sql, int copie) {
        in.lettera.InserisciFormFieldDaSQL(sql.testo, copie, sql.valori);
    };
    copia(SQLCancellazioneProf(chiave), 2);
    copia(SQLDomandaCancellazioneProf(in.sessione.edizione, chiave), 2);
    copia(SQLIscrizioneProf(chiave), 2);
    copia(SQLProfessionista(in.sessione).di(chiave), 1);
    copia(SQLIndProf().di(chiave), 1);
    copia(SQLCorrProf().di(chiave), 2);
    copia(SQLDomandaIscrizioneProf(in.sessione.edizione, chiave), 2);
    copia(SQLTitoloStudioProf().di(chiave), 1);
    copia(SQLRevocheSospensioneProf(chiave), 3);
    copia(SQLSospensioneProf(chiave), 3);
    copia(SQLAltroRecapitoPrimo().di(chiave), 1);
    copia(SQLTesseriniProf(chiave), 2);
    // This list excludes: an edition not named here gets the query. MERIDANT is named and gets the
    // next one instead.
    if (!in.edizione({u"KELVANTO", u"DORVALIS", u"MERIDANT", u"SOLVARIS", u"CARVENTI", u"GALDRONE", u"NEBROVA"}))
        copia(SQLAttivitaSpecificheProf(chiave), 1);
    if (in.edizione({u"MERIDANT"}))
        copia(SQLAbilitazioneProfessionista(chiave), 1);
    CampiEnte::scriviCariche(in.lettera, in.sessione, in.dati.firma, 2);
}
