/*
 * Warns the user when somebody who leaves or changes register still has open dues for years that
 * begin on or after that day.
 */
#include "fees/common/later_dues.h"

#include "fees/common/dues.h"
#include "platform/values/format.h"

void Quote::avvisaQuoteSuccessive(const Sessione &sessione, const QString &classe, int cdMatr, QDate uscita, bool passa)
{
    // A year counts by its first of January: with 2024-03-10 as the day, 2024 stays out and 2025
    // is listed.
    QStringList quote;
    for (const Riga &riga :
         sessione.db.righe(u"SELECT cd_ann_comp, SUM%1 FROM quote_dovute WHERE cd_tip_collegio = ? AND cd_matr = ? "
                           "AND cd_ann_comp || '-01-01' >= ? AND %2 GROUP BY 1 ORDER BY 1"_s.arg(sqlResiduo, sqlAperta),
                           classe, cdMatr, uscita))
        quote << riga.testo(0) + u": "_s + riga.euro(1).conSimbolo();
    if (!quote.isEmpty())
        sessione.dialogo.mostra(
            u"%1 dal %2, ma ha quote ancora aperte per gli anni successivi:\n%3\n"
            "Se non sono dovute, vanno eliminate nel suo estratto conto."_s.arg(
                passa ? u"Passa all'altro registro"_s : u"È cancellato"_s, testoData(uscita), quote.join(u'\n')),
            Icona::Avviso);
}
