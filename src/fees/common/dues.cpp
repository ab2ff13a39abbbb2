/*
 * Writes and removes dues and payments, and keeps the paid sum, date and status of a due in step
 * with what was paid. A run passes its dues through raggruppa and writes each group with one
 * INSERT; a single due takes the same path as a group of one. A new payment adds its amount to its
 * due, while RicalcolaDovuto sums the tied payments afresh and hands the result to segnaPagata.
 * Both ways take the status from sqlStato. No transaction is opened here, so the caller must hold
 * one around steps that belong together.
 */
#include "fees/common/dues.h"

#include "platform/values/short_list.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/web_flag.h"

namespace {

// The status of a due of which that much has been paid. An older one of a due that is still open stays.
QString sqlStato(const QString &pagato)
{
    using enum Quote::Stato;
    // The first branch that fits decides. With 100 due and 20 written off, 80 paid gives Pagato;
    // if the paid sum then falls to 50, the closed status goes back to Emesso, while a Sollecitato
    // would have stayed. A due wholly written off is Abbuonato even if something was paid, and a
    // due of zero counts as Pagato.
    return u"CASE WHEN ip_abbuonoEuro > 0 AND ip_abbuonoEuro = ip_quotaEuro THEN '%2' "
           "WHEN %1 + ip_abbuonoEuro >= ip_quotaEuro THEN '%3' "
           "WHEN cd_status IN ('%2', '%3') THEN '%4' ELSE COALESCE(cd_status, '%4') END"_s.arg(
               pagato, Quote::codice(Abbuonato), Quote::codice(Pagato), Quote::codice(Emesso));
}

} // namespace

// The rows of a divided payment carry in parte_di the key of the first one, and an undivided
// payment has 0 there. Only the first row or the undivided one is let through. A payment split
// into row 7 with 60 and row 8 with 40, both with parte_di 7, comes out once, as row 7 with 100.
const QString Quote::sqlVersamenti = [] {
    const QString altreParti =
        u" + IIF(parte_di, (SELECT COALESCE(SUM(ip_versatoEuro), 0) FROM quote_pagate parte WHERE "
        "parte.cd_tip_collegio = prima.cd_tip_collegio AND parte.cd_matr = prima.cd_matr AND parte.cd_ann_comp = "
        "prima.cd_ann_comp AND parte.parte_di = prima.parte_di AND parte.progressivo <> prima.progressivo), 0)"_s;
    // For "IN (0, progressivo)" the engine would build a list at each payment.
    return u"(SELECT progressivo, cd_tip_collegio, cd_matr, cd_ann_comp, dovuto_scelto, dt_versamento, dt_accredito, "
           "cd_tip_pagamento, cd_tip_versamento, ip_incassatoEuro%1 AS ip_incassatoEuro, ip_versatoEuro%1 AS "
           "ip_versatoEuro, ip_aggioEuro, ip_ivaEuro, ip_interessiEuro, Causale, nr_ricevuta, fl_travaso, "
           "ds_supporto_mav, fl_ricevuta_stampata, ds_versatoLettere FROM quote_pagate prima "
           "WHERE (parte_di = 0 OR parte_di = progressivo))"_s.arg(altreParti);
}();

QString Quote::codice(Stato stato)
{
    // The position in the enum is the stored code, so inserting or reordering values would change
    // the meaning of existing rows and of the names in nomeStato.
    return QString::number(int(stato));
}

QString Quote::nomeStato(const QString &codice)
{
    static const QMap<QString, QString> nomi{{u"0"_s, u"Emesso"_s}, {u"1"_s, u"Sollecitato"_s},
                                             {u"2"_s, u"Ruolo"_s},  {u"3"_s, u"Moroso"_s},
                                             {u"4"_s, u"Pagato"_s}, {u"5"_s, u"Abbuonato"_s}};
    // An unknown code remains visible: "9" gives "9 - Non previsto".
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
        // The subject is taken out of the copy so that the comparison covers only the remaining
        // fields. Subjects 11 and 12 with equal dues of 100 and subject 13 with 50 make two
        // groups, {11, 12} and {13}.
        const int chiave = std::exchange(dovuta.cdMatr, 0);
        // Only groups of the same amount are compared. They are held as positions, not pointers,
        // because gruppi may move its elements as it grows.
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
    // json_each yields one row for each key, and its value fills cd_matr, so the parameters start
    // from the second column. The cdMatr inside the due is not read. An empty list inserts
    // nothing, and a repeated key inserts the due twice.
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
    // The group holds one key, so one row is inserted and the last key is the key of this due.
    inserisci(db, DovuteUguali{dovuta, {dovuta.cdMatr}});
    return db.ultimaChiave();
}

qint64 Quote::inserisci(Database &db, const Versamento &versamento)
{
    // The right-hand sides see the row as it was before the update, hence the status is worked out
    // from the old sum plus ?1. The later date wins, but the old one counts only if something had
    // been paid: with a payment of 10 March present, one of 5 March leaves 10 March. Without one,
    // MAX gives NULL and COALESCE takes the new date.
    static const QString paga =
        u"UPDATE quote_dovute SET quota_pagataEuro = quota_pagataEuro + ?1, link_manuale = 1, data_pagamento = "
        "COALESCE(MAX(IIF(quota_pagataEuro, data_pagamento, NULL), ?2), ?2), cd_status = %1 WHERE progressivo = ?3"_s
            .arg(sqlStato(u"quota_pagataEuro + ?1"_s));
    // The due is credited with versato(), so the agent's fee and its tax count as paid and
    // interest does not: 97 collected, 2.50 fee and 0.50 tax make 100.
    db.esegui(u"INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, link_dovuto, dovuto_scelto, "
              "dt_versamento, dt_accredito, cd_tip_pagamento, cd_tip_versamento, ip_incassatoEuro, ip_versatoEuro, "
              "ip_aggioEuro, ip_ivaEuro, ip_interessiEuro, Causale, nr_ricevuta, fl_travaso, ds_supporto_mav) "
              "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)"_s,
              versamento.classe, versamento.cdMatr, versamento.anno, versamento.dovuta, versamento.dovuta,
              versamento.data, versamento.accredito, testoONull(versamento.tipoPagamento),
              testoONull(versamento.tipoVersamento), versamento.incassato, versamento.versato(), versamento.aggio,
              versamento.iva, versamento.interessi, testoONull(versamento.causale), versamento.ricevuta,
              versamento.travasato, testoONull(versamento.flusso));
    const qint64 chiave = db.ultimaChiave();
    // A payment meant for no due is only stored.
    if (versamento.dovuta != 0)
        db.esegui(paga, versamento.versato(), versamento.data, versamento.dovuta);
    return chiave;
}

QVariantList Quote::eliminaDovute(const Sessione &sessione, QStringView classe, const Condizione &dove)
{
    QVariantList soggetti, eliminate;
    std::set<QString> anni;
    // The condition stands in brackets so that an OR inside it cannot reach dues of another class.
    // A subject appears in the returned list once for each due removed, so it can be repeated.
    for (
        const Riga &riga : sessione.db.righe(
            u"DELETE FROM quote_dovute WHERE cd_tip_collegio = ? AND (%1) RETURNING cd_matr, progressivo, cd_ann_comp"_s
                .arg(dove.testo),
            classe.toString(), dove.valori)) {
        soggetti << riga.valore(0);
        eliminate << riga.valore(1);
        anni.insert(riga.testo(2));
    }
    // Payments that had chosen a removed due go back to 0, with one statement for each year found
    // among the removed rows.
    for (const QString &anno : anni)
        sessione.db.esegui(u"UPDATE quote_pagate SET dovuto_scelto = 0 WHERE cd_tip_collegio = ? AND cd_matr IN "
                           "(SELECT value FROM json_each(?)) AND cd_ann_comp = ? AND dovuto_scelto IN (SELECT value "
                           "FROM json_each(?))"_s,
                           classe.toString(), comeElenco(soggetti), anno, comeElenco(eliminate));
    FlagWeb::impostaTutti(sessione, classe, soggetti);
    return soggetti;
}

void Quote::segnaPagata(Database &db, qint64 dovuta, Euro pagato, QDate giorno)
{
    // The sum replaces the old one instead of adding to it, so pagato must be the whole amount
    // paid. A sum of zero also clears link_manuale.
    static const QString sql = u"UPDATE quote_dovute SET quota_pagataEuro = ?1, data_pagamento = ?2, link_manuale = "
                               "?1 <> 0, cd_status = %1 WHERE progressivo = ?3"_s.arg(sqlStato(u"?1"_s));
    db.esegui(sql, pagato, giorno, dovuta);
}

void Quote::RicalcolaDovuto(Database &db, qint64 dovuta)
{
    if (dovuta == 0)
        return;
    // An aggregate without GROUP BY returns one row even when no payment matches, so there is
    // always a record to read. Negative payments lower the sum but do not move the date: 100 on 5
    // March and -40 on 9 March leave 60, dated 5 March.
    const Record versati = *db.primaRiga(
        u"SELECT SUM(ip_versatoEuro), MAX(IIF(ip_versatoEuro > 0, dt_versamento, NULL)) FROM quote_pagate "
        "WHERE link_dovuto = ?"_s,
        dovuta);
    segnaPagata(db, dovuta, versati.euro(0), versati.data(1));
}

void Quote::verificaNonMovimentate(Database &db, QStringView classe, const Condizione &dove, const QString &rifiuto)
{
    const TabellaPersona persone = tabellaPersona(classe);
    QStringList nomi;
    // The plus sign before cd_tip_collegio keeps SQLite from choosing an index on that column.
    // DISTINCT names a subject once however many dues it has, and a subject without a row in the
    // people table appears under its number.
    for (const Riga &persona :
         db.righe(u"SELECT COALESCE(%1, debitore) FROM (SELECT DISTINCT cd_matr AS debitore FROM quote_dovute WHERE "
                  "+cd_tip_collegio = ? AND (%4) AND %5) LEFT JOIN %2 ON %3 = debitore ORDER BY 1"_s.arg(
                      classe == u"A" ? u"ds_descrizione"_s : u"ds_cognome || ' ' || COALESCE(ds_nome, '')"_s,
                      persone.nome, persone.chiave, dove.testo, sqlMovimentata),
                  classe.toString(), dove.valori))
        nomi << persona.testo(0);
    esigi(nomi.isEmpty(), rifiuto + u'\n' + elencoBreve(nomi));
}

QString Quote::conAbbuoni(Database &db, const Condizione &dove, const QString &domanda)
{
    // Two dues written off for 20 and 30 add "2" and 50 to the question; with none, the question
    // returns unchanged.
    const Record abbuoni = *db.primaRiga(
        u"SELECT COUNT(*), SUM(ip_abbuonoEuro) FROM quote_dovute WHERE ip_abbuonoEuro > 0 AND "_s + dove.testo,
        dove.valori);
    if (abbuoni.intero(0) == 0)
        return domanda;
    return domanda
           + u"\nSi perdono anche gli abbuoni: %1, per %2. Una nuova generazione chiederà l'intero importo."_s
                 .arg(abbuoni.intero(0))
                 .arg(abbuoni.euro(1).conSimbolo());
}

QString Quote::marcaFlusso(QStringView origine, QDate giorno)
{
    // Payments of the same origin and day share one mark.
    return origine.toString() + u'-' + giorno.toString(u"yyyyMMdd"_s);
}
