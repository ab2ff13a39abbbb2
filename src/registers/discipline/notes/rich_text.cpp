/*
 * Reads and writes one text column of a person's row, in the table that tabellaPersona gives for
 * classe.
 */
#include "registers/discipline/notes/rich_text.h"

#include "registers/common/people/person_class.h"

std::optional<QString> TestoRicco::leggi(Database &db) const
{
    const TabellaPersona tabella = tabellaPersona(classe);
    // A column name cannot be bound like the key, so it goes through identificatore.
    const QVariant testo = db.valore(
        u"SELECT %1 FROM %2 WHERE %3 = ?"_s.arg(identificatore(NomeCampo), tabella.nome, tabella.chiave), chiave);
    return testo.isNull() ? std::nullopt : std::optional(testo.toString());
}

void TestoRicco::scrivi(Database &db, const std::optional<QString> &rtf) const
{
    const TabellaPersona tabella = tabellaPersona(classe);
    Transazione transazione(db);
    const int scritte = db.aggiorna(tabella.nome, {{NomeCampo, rtf ? QVariant(*rtf) : QVariant()}},
                                    {tabella.chiave + u" = ?"_s, {chiave}});
    // No row changed means the person is gone; checked before the commit.
    esigi(scritte > 0, u"L'anagrafica è stata cancellata da un altro utente."_s);
    transazione.conferma();
}
