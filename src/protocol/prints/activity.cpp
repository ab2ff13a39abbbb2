/*
 * Adds to, lists and amends the log of operators' activities in prot_reg_att.
 */
#include "protocol/prints/activity.h"

#include "protocol/service/logs.h"

namespace Protocollo {

void registraAttivitaRGP(const Sessione &sessione, const QString &attivita)
{
    RegProtAttivita(sessione, {.tipo = u"RGP"_s}, attivita);
}

Condizione sqlAttivita(const QString &operatore)
{
    // "% d" puts a space before a positive number, so IN, 15 and 2024 give "IN 15/ 2024".
    // Progressivo decides between rows of the same time.
    return {u"SELECT *, IIF(id_prot > 0, printf('%s% d/% d', tipo, id_prot, anno), '') AS protocollo "
            "FROM prot_reg_att WHERE cd_utente = ? ORDER BY dataora DESC, Progressivo DESC"_s,
            {operatore}};
}

void invertiNotifica(Database &db, const Record &attivita)
{
    // S becomes L and anything else S, while rows without a notification are left alone.
    db.esegui(u"UPDATE prot_reg_att SET cd_notifica = ? WHERE Progressivo = ? AND cd_notifica <> ''"_s,
              attivita.testo(u"cd_notifica") == u"S" ? u"L"_s : u"S"_s, attivita.lungo(u"Progressivo"));
}

} // namespace Protocollo
