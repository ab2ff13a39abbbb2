#include "fees/common/tying.h"

namespace Quote {

namespace {

// What is left of a payment "p" when its due has what it asked for; all of it without one.
const QString sqlInEccesso = u"(d.progressivo IS NULL OR %1 < 0)"_s.arg(sqlResiduo);

QVariantList conEccessoEAperte(Database &db, QStringView classe, int anno, const QVariantList &chiavi)
{
    QVariantList trovati;
    for (const Riga &riga :
         db.righe(u"SELECT p.cd_matr FROM quote_pagate p LEFT JOIN quote_dovute d ON d.progressivo = link_dovuto "
                  "WHERE p.cd_tip_collegio = ? AND p.cd_matr IN (SELECT value FROM json_each(?)) AND p.cd_ann_comp = ? "
                  "AND ip_incassatoEuro > 0 AND %1 AND EXISTS (SELECT 1 FROM quote_dovute a WHERE a.cd_tip_collegio = "
                  "p.cd_tip_collegio AND a.cd_matr = p.cd_matr AND a.cd_ann_comp = p.cd_ann_comp AND a.ip_quotaEuro > "
                  "a.quota_pagataEuro + a.ip_abbuonoEuro) GROUP BY p.cd_matr"_s.arg(sqlInEccesso),
                  classe.toString(), comeElenco(chiavi), QString::number(anno)))
        trovati << riga.valore(0);
    return trovati;
}

// The part gets a row of its own: the same payment, as far as date, kind and receipt go.
qint64 stacca(Database &db, qint64 versamento, Euro parte)
{
    db.esegui(
        u"UPDATE quote_pagate SET ip_incassatoEuro = ip_incassatoEuro - ?1, ip_versatoEuro = ip_versatoEuro - ?1, "
        "ds_versatoLettere = NULL WHERE progressivo = ?2"_s,
        parte, versamento);
    db.esegui(u"INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, dt_versamento, dt_accredito, "
              "cd_tip_pagamento, cd_tip_versamento, ip_incassatoEuro, ip_versatoEuro, Causale, nr_ricevuta, "
              "fl_travaso, ds_supporto_mav, fl_ricevuta_stampata) SELECT cd_tip_collegio, cd_matr, cd_ann_comp, "
              "dt_versamento, dt_accredito, cd_tip_pagamento, cd_tip_versamento, ?1, ?1, Causale, nr_ricevuta, "
              "fl_travaso, ds_supporto_mav, fl_ricevuta_stampata FROM quote_pagate WHERE progressivo = ?2"_s,
              parte, versamento);
    return db.ultimaChiave();
}

// The earliest payment without a due, else the latest one of a due that got too much. Each step leaves one open due or
// one excess less.
bool abbinaUno(Database &db, const QString &classe, int cdMatr, int anno)
{
    const auto eccesso = db.primaRiga(
        u"SELECT p.progressivo, d.progressivo, ip_incassatoEuro, ip_versatoEuro, MIN(ip_versatoEuro, COALESCE(-%1, "
        "ip_versatoEuro)) FROM quote_pagate p LEFT JOIN quote_dovute d ON d.progressivo = link_dovuto "
        "WHERE p.cd_tip_collegio = ? AND p.cd_matr = ? AND p.cd_ann_comp = ? AND ip_incassatoEuro > 0 AND %2 "
        "ORDER BY d.progressivo IS NOT NULL, IIF(d.progressivo IS NULL, p.progressivo, -p.progressivo)"_s.arg(
            sqlResiduo, sqlInEccesso),
        classe, cdMatr, QString::number(anno));
    if (!eccesso)
        return false;
    const Euro parte = eccesso->euro(4);
    const auto dovuta = primaDaPagare(db, {.classe = classe, .cdMatr = cdMatr, .anno = anno, .incassato = parte});
    if (!dovuta || residuo(*dovuta) <= Euro())
        return false;
    qint64 versamento = eccesso->lungo(0);
    if (parte < eccesso->euro(3)) // an agent's fee can't be divided
        versamento = stacca(db, versamento, std::min(parte, eccesso->euro(2)));
    const Euro spostato = collega(db, versamento, *dovuta);
    if (!eccesso->nullo(1))
        accredita(db, eccesso->lungo(1), -spostato);
    return true;
}

} // namespace

std::optional<Record> primaDaPagare(Database &db, const Versamento &versamento)
{
    return db.primaRiga(u"SELECT * FROM quote_dovute WHERE cd_tip_collegio = ? AND cd_matr = ? AND cd_ann_comp = ? "
                        "ORDER BY progressivo = ? DESC, %1 DESC, IIF(%1, %2, ip_quotaEuro) = ? DESC, "
                        "CAST(pr_rata AS INTEGER), progressivo"_s.arg(sqlAperta, sqlResiduo),
                        versamento.classe, versamento.cdMatr, QString::number(versamento.anno), versamento.dovuta,
                        versamento.incassato);
}

Euro collega(Database &db, qint64 versamento, const Record &dovuta)
{
    const qint64 chiave = dovuta.lungo(u"progressivo");
    const Record collegato = *db.primaRiga(
        u"UPDATE quote_pagate SET link_dovuto = ?, cd_tip_versamento = COALESCE(NULLIF(cd_tip_versamento, ''), ?) "
        "WHERE progressivo = ? RETURNING ip_versatoEuro"_s,
        chiave, testoONull(dovuta.testo(u"cd_tip_versamento")), versamento);
    accredita(db, chiave, collegato.euro(0));
    return collegato.euro(0);
}

QVariantList abbinaVersamenti(Database &db, QStringView classe, int anno, const QVariantList &chiavi)
{
    const QVariantList abbinati = conEccessoEAperte(db, classe, anno, chiavi);
    for (const QVariant &chiave : abbinati) {
        while (abbinaUno(db, classe.toString(), chiave.toInt(), anno))
            ;
    }
    return abbinati;
}

} // namespace Quote
