#include "fees/common/dues.h"

#include "registers/common/people/web_flag.h"

QString Quote::codice(Stato stato)
{
    return QString::number(int(stato));
}

QString Quote::nomeStato(const QString &codice)
{
    static const QMap<QString, QString> nomi{{u"0"_s, u"Emesso"_s}, {u"1"_s, u"Sollecitato"_s},
                                             {u"2"_s, u"Ruolo"_s},  {u"3"_s, u"Moroso"_s},
                                             {u"4"_s, u"Pagato"_s}, {u"5"_s, u"Abbuonato"_s}};
    return nomi.value(codice, codice + u" - Non previsto"_s);
}

const QStringList &Quote::statiSollecito()
{
    static const QStringList nomi{u"Nessun sollecito"_s, u"Sollecito provvisorio"_s, u"Sollecito definitivo"_s,
                                  u"Provvedimento disciplinare"_s};
    return nomi;
}

std::vector<Quote::DovuteUguali> Quote::raggruppa(const std::vector<Dovuta> &dovute)
{
    std::vector<DovuteUguali> gruppi;
    std::map<Euro, std::vector<size_t>> perImporto;
    for (Dovuta dovuta : dovute) {
        const int chiave = std::exchange(dovuta.cdMatr, 0);
        std::vector<size_t> &simili = perImporto[dovuta.importo];
        const auto suo = std::ranges::find_if(simili, [&](size_t i) { return gruppi[i].dovuta == dovuta; });
        if (suo != simili.end()) {
            gruppi[*suo].chiavi << chiave;
        } else {
            simili.push_back(gruppi.size());
            gruppi.push_back({std::move(dovuta), {chiave}});
        }
    }
    return gruppi;
}

void Quote::inserisci(Database &db, const DovuteUguali &uguali)
{
    const Dovuta &dovuta = uguali.dovuta;
    db.esegui(u"INSERT INTO quote_dovute (cd_matr, cd_tip_collegio, cd_ann_comp, tipo, pr_rata, max_rata, "
              "ip_quotaEuro, ip_quota_CN_Euro, fl_quota_agevolata_cn, dt_scadenza, dt_creazione, cd_tip_pagamento, "
              "cd_tip_versamento, codice_contribuente, anno_emissione_ruolo, mese_emissione_ruolo, cd_tipo_ruolo, "
              "cd_tributo, fl_g, fl_m, id_quota, id_emissione, fl_travaso, Causale) "
              "SELECT value, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ? FROM json_each(?)"_s,
              dovuta.classe, dovuta.anno, testoONull(dovuta.tipo), dovuta.rata, dovuta.rate, dovuta.importo,
              dovuta.quotaNazionale, dovuta.nazionaleAgevolata, dovuta.scadenza, dovuta.creazione,
              testoONull(dovuta.tipoPagamento), testoONull(dovuta.tipoVersamento),
              testoONull(dovuta.codiceContribuente), testoONull(dovuta.ruolo.anno), testoONull(dovuta.ruolo.mese),
              testoONull(dovuta.ruolo.tipo), testoONull(dovuta.ruolo.tributo), dovuta.agevolata, dovuta.mora,
              dovuta.idMora, dovuta.idEmissione, dovuta.travasata, testoONull(dovuta.causale),
              comeElenco(uguali.chiavi));
}

qint64 Quote::inserisci(Database &db, const Dovuta &dovuta)
{
    inserisci(db, DovuteUguali{dovuta, {dovuta.cdMatr}});
    return db.ultimaChiave();
}

qint64 Quote::inserisci(Database &db, const Versamento &versamento)
{
    db.esegui(u"INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, link_dovuto, dt_versamento, "
              "dt_accredito, cd_tip_pagamento, cd_tip_versamento, ip_incassatoEuro, ip_versatoEuro, ip_aggioEuro, "
              "ip_ivaEuro, ip_interessiEuro, Causale, nr_ricevuta, fl_travaso, ds_supporto_mav) "
              "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)"_s,
              versamento.classe, versamento.cdMatr, versamento.anno, versamento.dovuta, versamento.data,
              versamento.accredito, testoONull(versamento.tipoPagamento), testoONull(versamento.tipoVersamento),
              versamento.incassato, versamento.versato(), versamento.aggio, versamento.iva, versamento.interessi,
              testoONull(versamento.causale), versamento.ricevuta, versamento.travasato, testoONull(versamento.flusso));
    return db.ultimaChiave();
}

QVariantList Quote::eliminaDovute(const Sessione &sessione, QStringView classe, const Condizione &dove)
{
    QVariantList soggetti;
    for (const Riga &riga : sessione.db.righe(
             u"DELETE FROM quote_dovute WHERE cd_tip_collegio = ? AND (%1) RETURNING cd_matr"_s.arg(dove.testo),
             classe.toString(), dove.valori))
        soggetti << riga.valore(0);
    FlagWeb::impostaTutti(sessione, classe, soggetti);
    return soggetti;
}

bool Quote::accredita(Database &db, qint64 dovuta, Euro importo, QDate bonifico)
{
    static const QString sql =
        u"UPDATE quote_dovute SET quota_pagataEuro = quota_pagataEuro + ?1, link_manuale = link_manuale OR ?2 IS NULL, "
        "data_pagamento = COALESCE(?2, (SELECT MAX(dt_versamento) FROM quote_pagate WHERE link_dovuto = ?3)), "
        "cd_status = IIF(%1 <= ?1, ?4, COALESCE(NULLIF(cd_status, ?4), ?5)) WHERE progressivo = ?3"_s.arg(sqlResiduo);
    // Asked apart: with RETURNING the engine first copies each page that it changes.
    static const QString sqlEccede = u"SELECT 1 FROM quote_dovute WHERE progressivo = ? AND %1 < 0"_s.arg(sqlResiduo);
    db.esegui(sql, importo, bonifico, dovuta, codice(Stato::Pagato), codice(Stato::Emesso));
    return db.esiste(sqlEccede, dovuta);
}

void Quote::RicalcolaDovuto(Database &db, qint64 dovuta)
{
    db.esegui(u"UPDATE quote_dovute SET quota_pagataEuro = 0, data_pagamento = NULL, link_manuale = 0, cd_status = ? "
              "WHERE progressivo = ?"_s,
              codice(Stato::Emesso), dovuta);
    const Euro versato =
        db.primaRiga(u"SELECT SUM(ip_versatoEuro) FROM quote_pagate WHERE link_dovuto = ?"_s, dovuta)->euro(0);
    if (versato != Euro())
        accredita(db, dovuta, versato);
}

QString Quote::marcaFlusso(QStringView origine, QDate giorno)
{
    return origine.toString() + u'-' + giorno.toString(u"yyyyMMdd"_s);
}
