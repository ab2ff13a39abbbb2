/*
 * Adds up a person's open dues by year, turns them into lines of text, and warns with these when
 * he leaves or changes register. The warning asks anniAperti from the day of leaving on, and stays
 * silent when the map is empty.
 */
#include "fees/common/open_years.h"

#include "fees/common/dues.h"
#include "platform/values/format.h"

std::map<int, Euro> Quote::anniAperti(Database &db, const QString &classe, int cdMatr, QDate dal)
{
    // The map sorts the years, so the query needs no order; a year with nothing open has no entry
    // at all.
    std::map<int, Euro> aperti;
    for (const Riga &anno :
         db.righe(u"SELECT cd_ann_comp, SUM%1 FROM quote_dovute WHERE cd_tip_collegio = ? AND cd_matr = ? "
                  "AND cd_ann_comp || '-01-01' >= ? AND %2 GROUP BY 1"_s.arg(sqlResiduo, sqlAperta),
                  classe, cdMatr, dal))
        aperti[anno.intero(0)] = anno.euro(1);
    return aperti;
}

QString Quote::elencoAnni(const std::map<int, Euro> &anni)
{
    QStringList righe;
    for (const auto &[anno, importo] : anni)
        righe << u"%1: %2"_s.arg(QString::number(anno), importo.conSimbolo());
    return righe.join(u'\n');
}

void Quote::avvisaQuoteSuccessive(const Sessione &sessione, const QString &classe, int cdMatr, QDate uscita, bool passa)
{
    // The year of leaving itself drops out unless he left on the first of January.
    const std::map<int, Euro> aperti = anniAperti(sessione.db, classe, cdMatr, uscita);
    if (!aperti.empty())
        sessione.dialogo.mostra(
            u"%1 dal %2, ma ha quote ancora aperte per gli anni successivi:\n%3\n"
            "Se non sono dovute, vanno eliminate nel suo estratto conto."_s.arg(
                passa ? u"Passa all'altro registro"_s : u"È cancellato"_s, testoData(uscita), elencoAnni(aperti)),
            Icona::Avviso);
}
