/*
 * Searches the protocol for changes and letters filed under the wrong day. Three queries must come
 * back empty, and each letter in the notebook must have its own date.
 */
#include "checks.h"

namespace Anni {

// Each logged change stands in one daily register, of its day or a later one; only what the last one could not yet know
// waits for the next.
void Controlli::modificheProtocollo()
{
    // The query's first two columns fill the two places in the text, in order.
    const auto cerca = [&](const QString &controllo, const QString &testo, const QString &sql) {
        for (const Record &riga : m_db.tutte(sql))
            guasto(controllo, {}, testo.arg(riga.testo(0), riga.testo(1)));
    };
    // The limit is the last register's own time or the end of its day, whichever is earlier. As
    // text, " 24" sorts after 23:59.
    cerca(u"change-unlisted"_s, u"la modifica della voce %1, del %2, non è in alcun registro"_s,
          u"SELECT id_prot, dataora FROM prot_reg_mod WHERE tipo <> 'INT' AND id_rgp IS NULL AND dataora < "
          "(SELECT MIN(dataora, dt_protocollo || ' 24') FROM prot_rgp ORDER BY dt_protocollo DESC LIMIT 1)"_s);
    // A change pointing to a register that does not exist gets an empty date, which sorts before
    // all others, so it is reported too.
    cerca(u"change-too-early"_s, u"la modifica della voce %1, del %2, è in un registro di prima"_s,
          u"SELECT m.id_prot, m.dataora FROM prot_reg_mod m LEFT JOIN prot_rgp r USING (id_rgp) "
          "WHERE id_rgp IS NOT NULL AND COALESCE(r.dt_protocollo, '') < date(m.dataora)"_s);
    cerca(u"changes-counted"_s, u"il registro del %1 dice %2 modifiche, e ne elenca altre"_s,
          u"SELECT dt_protocollo, nr_var FROM prot_rgp r WHERE nr_var <> "
          "(SELECT COUNT(*) FROM prot_reg_mod m WHERE m.id_rgp = r.id_rgp)"_s);
    for (const Scritto &scritto : m_ufficio.taccuino.scritti) {
        const QString tabella = scritto.tipo == u"INT" ? u"prot_interno"_s : u"prot_registrazione"_s;
        const auto riga =
            m_db.primaRiga(u"SELECT dt_protocollo FROM %1 WHERE anno = ? AND mese = 0 AND id_prot = ?"_s.arg(tabella),
                           scritto.anno, scritto.numero);
        if (!riga || riga->data(0) != scritto.giorno)
            guasto(u"letter-date"_s, {}, u"la lettera %1 è del %2"_s.arg(scritto.sigla, iso(scritto.giorno)));
    }
}

} // namespace Anni
