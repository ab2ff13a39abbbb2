/*
 * Builds the SELECT behind printed registers, receipts and labels: period and number range first,
 * then optional filters on kind, operator and organisational units. Text and bound values grow
 * together in a Condizione, so each filter must bring its values in the order of its question
 * marks.
 */
#include "protocol/service/print_query.h"

#include "protocol/service/parties.h"
#include "protocol/service/rights.h"

namespace Protocollo {

Condizione PreparaQueryStampa(const Sessione &sessione, const VociDaStampare &voci)
{
    const bool interno = voci.tipo == u"INT";
    // Rows of prot_interno get the constant 'INT' as tipo, so whoever reads the result finds that
    // column for either table.
    const QString tabella = interno ? u"prot_interno"_s : u"prot_registrazione"_s;
    Condizione sql{u"SELECT %1.*%2, mezzi_spedizione.descr AS MezziSpedizione, "
                   "prot_uo.descrizione AS UnitaOrganizzativa, %3 AS mittente_destinatario, "
                   "(SELECT fl_iscritto_elenco FROM ragioniere WHERE cd_matr = id_corrispondente "
                   "AND tipo_corrispondente = 'A') AS fl_iscritto_elenco FROM %1 "
                   "LEFT JOIN mezzi_spedizione ON mezzi_spedizione.id = %1.mezzo_sped "
                   "LEFT JOIN prot_uo ON prot_uo.id_uo = %1.id_uo "
                   "WHERE dt_protocollo BETWEEN ? AND ? AND id_prot BETWEEN ? AND ?"_s.arg(
                       tabella, interno ? u", 'INT' AS tipo"_s : QString(), sqlMittDest(sessione, tabella)),
                   {voci.parDataIni, voci.parDataFin, voci.parNumIni, voci.parNumFin}};
    if (!interno)
        sql += voci.tipo.isEmpty() ? Condizione{u" AND prot_registrazione.tipo IN ('IN', 'OUT')"_s}
                                   : Condizione{u" AND prot_registrazione.tipo = ?"_s, {voci.tipo}};
    if (voci.flParamOperatore)
        sql += {u" AND %1.cd_utente = ?"_s.arg(tabella), {sessione.utente.codice}};
    if (voci.flParamUO) {
        const DirittiUnita diritti(sessione);
        sql += eAnche(interno ? diritti.WhereIdUO_TipoInt() : diritti.WhereIdUO_Tipo());
    }
    // ElaboraProt returns the number of the first row, which this order makes the lowest of the
    // earliest year.
    return sql + Condizione{u" ORDER BY anno, id_prot"_s};
}

} // namespace Protocollo
