/*
 * Reads a person's row from the table that belongs to their class, and writes changed columns back
 * along with the web flag of that class.
 */
#include "registers/qualifications/titles/qualification.h"

#include "platform/database/row_update.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/web_flag.h"

Record Abilitazione::leggi(Database &db, const QString &classe, int cdMatr)
{
    const auto persona = db.primaRiga(u"SELECT * FROM %1 WHERE cd_matr = ?"_s.arg(tabellaPersona(classe).nome), cdMatr);
    esigi(persona.has_value(), u"L'anagrafica è stata cancellata da un altro utente."_s);
    return *persona;
}

void Abilitazione::salva(const Sessione &sessione, const QString &classe, Record &letta, const QVariantMap &cambiati)
{
    const int cdMatr = letta.intero(u"cd_matr");
    // One transaction spans both writes, so the row isn't changed without its web flag, nor the
    // flag without the row.
    Transazione transazione(sessione.db);
    aggiornaLetta(sessione.db, tabellaPersona(classe).nome, letta, cambiati, {u"cd_matr = ?"_s, {cdMatr}});
    FlagWeb::impostaClasse(sessione, classe, cdMatr);
    transazione.conferma();
}
