#include "core/setting_names.h"
#include "platform/values/format.h"
#include "sample/site.h"

namespace {

// A number from 0 to 99 that belongs to the due, so that the same ones stay unpaid at every run.
const QString dado = u"(progressivo * 7919 % 10007 % 100)"_s;

constexpr Euro quotaNazionale = Euro::daCentesimi(3000);

struct Quota
{
    bool elenco;
    bool praticante;
    Euro importo;
    Euro primiAnni; // for those registered in the three years before; zero: the same for all

    bool aRuolo() const { return elenco; }
    QString tipoPagamento() const { return aRuolo() ? u"3"_s : u"4"_s; }
};
constexpr std::array quote{Quota{false, false, Euro::daCentesimi(23000), Euro::daCentesimi(12000)},
                           Quota{true, false, Euro::daCentesimi(9000), {}},
                           Quota{false, true, Euro::daCentesimi(6000), {}}};

void fascia(Database &db, int anno, QDate dal, QDate al, Euro importo)
{
    db.inserisci(u"tb_quote_param"_s, {{u"chiave"_s, u"%1|0|0|0|0|0|P|1|0|%2|0||0|0"_s.arg(anno).arg(testoData(dal))},
                                       {u"cd_anno"_s, anno},
                                       {u"nr_albo"_s, 0},
                                       {u"tipo"_s, u"P"_s},
                                       {u"fl_iscrizione"_s, true},
                                       {u"dt_inizio"_s, dal},
                                       {u"dt_fine"_s, al},
                                       {u"ip_quotaEuro"_s, QVariant::fromValue(importo)}});
}

// The parameters of a year's fee and the record of its run. With a day of birth the lower amount is for the young among
// the newly registered; without one it goes by ranges of the registration date.
void parametri(Database &db, int anno, const Quota &quota, QDate natiDal)
{
    const bool unica = quota.primiAnni == Euro();
    const bool aFasce = !unica && !natiDal.isValid();
    const QVariantMap insieme{{u"cd_anno"_s, anno},
                              {u"nr_albo"_s, 0},
                              {u"fl_elenco"_s, quota.elenco},
                              {u"fl_praticante"_s, quota.praticante},
                              {u"tipo"_s, u"P"_s}};
    QVariantMap valori = insieme;
    valori.insert({{u"fl_quota_fissa"_s, unica},
                   {u"fl_iscrizione"_s, !unica},
                   {u"ip_quota_fissaEuro"_s, QVariant::fromValue(aFasce ? Euro() : quota.importo)}});
    if (!unica && !aFasce) {
        valori.insert({{u"fl_nascita"_s, true},
                       {u"anno_iscr_g_dal"_s, anno - 3},
                       {u"anno_iscr_g_al"_s, anno},
                       {u"dt_rif_nascita_g"_s, natiDal},
                       {u"ip_quota_gEuro"_s, QVariant::fromValue(quota.primiAnni)}});
    }
    db.inserisci(u"tb_quote"_s, valori);
    valori = insieme;
    valori.insert({{u"Rate"_s, 1},
                   {u"data_emissione"_s, QDate(anno, 1, 20)},
                   {u"Stato"_s, u"0"_s},
                   {u"tipo_pagamento"_s, quota.tipoPagamento()},
                   {u"data_delibera_contr"_s, QDate(anno - 1, 11, 25)},
                   {u"quota_nazionaleEuro"_s, QVariant::fromValue(quota.praticante ? Euro() : quotaNazionale)}});
    db.inserisci(u"quote_param"_s, valori);
    if (!aFasce)
        return;
    const QDate nuoviDal(anno - 3, 1, 1);
    fascia(db, anno, QDate(1950, 1, 1), nuoviDal.addDays(-1), quota.importo);
    fascia(db, anno, nuoviDal, QDate(anno, 12, 31), quota.primiAnni);
}

// Whoever stood on the register on the first of January owes the year.
void dovute(Database &db, int anno, const Quota &quota, QDate natiDal)
{
    const QDate inizio(anno, 1, 1);
    const QString soggetti =
        quota.praticante
            ? u"SELECT 'P' AS classe, cd_matr, dt_iscrizione, 0 AS cn FROM praticante WHERE dt_iscrizione < ? "
              "AND cd_stato_corr IN ('IS', 'IN', 'PD') AND ? = 0"_s
            : u"SELECT 'C' AS classe, cd_matr, dt_evento AS dt_iscrizione, 3000 AS cn FROM (SELECT *, row_number() "
              u"OVER "
              "(PARTITION BY cd_matr ORDER BY dt_evento DESC, status_ragioniere.rowid DESC) AS posto FROM "
              "status_ragioniere "
              "WHERE dt_evento < ?) WHERE posto = 1 AND cd_tip_evento = 'IS' AND fl_iscritto_elenco = ?"_s;
    db.esegui(
        u"INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp, tipo, pr_rata, max_rata, ip_quotaEuro, "
        "ip_quota_CN_Euro, dt_scadenza, cd_tip_pagamento, dt_creazione, cd_status, Causale) "
        "SELECT classe, cd_matr, ?, 'P', '1', 1, cn + IIF(dt_iscrizione >= ? AND NOT EXISTS (SELECT 1 FROM ragioniere "
        "r "
        "WHERE r.cd_matr = s.cd_matr AND r.dt_nascita < ?), ?, ?), cn, ?, ?, ?, '0', ? FROM ("_s
            + soggetti + u") s ORDER BY cd_matr"_s,
        QString::number(anno), QDate(anno - 3, 1, 1), natiDal,
        quota.primiAnni > Euro() ? quota.primiAnni : quota.importo, quota.importo, QDate(anno, 3, 31),
        quota.tipoPagamento(), QDate(anno, 1, 20), u"Quota annuale "_s + QString::number(anno), inizio, quota.elenco);
}

// Most pay around the due date, some only a part, a few nothing; those are reminded, and one in a hundred is let off.
void pagate(Database &db, QDate oggi)
{
    db.esegui(
        u"INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, link_dovuto, dt_versamento, dt_accredito, "
        "cd_tip_pagamento, ip_incassatoEuro, ip_versatoEuro, Causale) "
        "SELECT cd_tip_collegio, cd_matr, cd_ann_comp, progressivo, giorno, date(giorno, '+2 days'), "
        "cd_tip_pagamento, importo, importo, Causale FROM (SELECT *, date(dt_scadenza, (%1 - 60) || ' days') AS "
        "giorno, "
        "IIF(%1 IN (90, 91), ip_quotaEuro / 2, ip_quotaEuro) AS importo FROM quote_dovute WHERE %1 < 92) "
        "WHERE giorno <= ? ORDER BY giorno, progressivo"_s.arg(dado),
        oggi);
    db.eseguiTutti(u"UPDATE quote_dovute SET quota_pagataEuro = ip_incassatoEuro, data_pagamento = dt_versamento, "
                   "link_manuale = 1, cd_status = IIF(ip_incassatoEuro >= ip_quotaEuro, '4', '0') "
                   "FROM quote_pagate WHERE link_dovuto = quote_dovute.progressivo"_s);
    db.esegui(u"UPDATE quote_dovute SET cd_status = '5', ip_abbuonoEuro = ip_quotaEuro, dt_abbuono = dt_scadenza "
              "WHERE %1 = 99 AND dt_scadenza < ?"_s.arg(dado),
              oggi);
    db.esegui(
        u"UPDATE quote_dovute SET stato = IIF(%1 < 96, '1', '2') WHERE cd_status = '0' AND dt_scadenza < ?"_s.arg(dado),
        oggi.addMonths(-6));
}

// Every payment has its receipt; those of this year are still to be printed.
void ricevute(Database &db, int anno)
{
    db.esegui(u"UPDATE quote_dovute SET cd_tip_versamento = 'C1'"_s);
    db.esegui(u"UPDATE quote_pagate SET cd_tip_versamento = 'C1', nr_ricevuta = progressivo, "
              "fl_ricevuta_stampata = dt_versamento < ?, ds_supporto_mav = IIF(cd_tip_pagamento = '4', "
              "SUBSTR(strftime('%Y%m28', dt_accredito), 3) || 'ESITI MAV', NULL)"_s,
              QDate(anno, 1, 1));
}

void ruoli(Database &db)
{
    db.eseguiTutti(u"UPDATE ragioniere SET cd_tip_pagamento = '3' WHERE cd_matr IN (SELECT cd_matr FROM quote_dovute "
                   "WHERE cd_tip_collegio = 'C' AND cd_tip_pagamento = '3') AND fl_iscritto_elenco;"
                   "UPDATE quote_param SET cd_anno_ruolo = cd_anno, cd_mese_ruolo = '02', cd_tipo_ruolo = 'P', "
                   "cd_tributo_ruolo = '0585' WHERE tipo_pagamento = '3';"
                   "UPDATE quote_dovute SET anno_emissione_ruolo = cd_ann_comp, mese_emissione_ruolo = '02', "
                   "cd_tipo_ruolo = 'P', cd_tributo = '0585' WHERE cd_tip_pagamento = '3'"_s);
}

// A fixed late fee for the members of the Ravi who left the year's due open. None is paid, so the run can be undone.
void more(Database &db, int anno)
{
    const Euro importo = Euro::daCentesimi(1500);
    const QDate scadenza(anno, 3, 31);
    const QDate scadenzaMora(anno, 11, 30);
    db.inserisci(u"tb_quote_mora"_s, {{u"cd_anno"_s, anno},
                                      {u"nr_albo"_s, 0},
                                      {u"dt_scadenza"_s, scadenza.startOfDay()},
                                      {u"dt_scadenza_mora"_s, scadenzaMora},
                                      {u"ip_moraEuro"_s, QVariant::fromValue(importo)},
                                      {u"fl_eseguito"_s, true}});
    db.esegui(u"INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp, pr_rata, max_rata, ip_quotaEuro, "
              "dt_scadenza, cd_tip_pagamento, dt_creazione, cd_status, stato, fl_m, id_quota, Causale) "
              "SELECT 'C', cd_matr, cd_ann_comp, '1', 1, ?, ?, '4', ?, '0', d.stato, 1, ?, 'Mora ' || cd_ann_comp "
              "FROM quote_dovute d JOIN ragioniere USING (cd_matr) WHERE cd_tip_collegio = 'C' AND dt_scadenza = ? "
              "AND cd_status = '0' AND NOT fl_iscritto_elenco AND cd_stato_attuale <> 'CA' ORDER BY cd_matr"_s,
              importo, scadenzaMora, QDate(anno, 10, 15), db.ultimaChiave(), scadenza);
}

// What the office chose the last time that it gave newly admitted members their dues.
void scelteIscrizione(Database &db)
{
    clsVekGenerali impostazioni(db);
    impostazioni.imposta(Impostazioni::TipoPagamentoQuotaIscrizione, u"2"_s);
    for (const auto &canale :
         {Impostazioni::TipoVersamentoQuotaIscrizioneIntera, Impostazioni::TipoVersamentoQuotaIscrizioneRidotta,
          Impostazioni::TipoVersamentoQuotaIscrizioneZero})
        impostazioni.imposta(canale, u"C1"_s);
}

} // namespace

void aggiungiQuote(Cantiere &cantiere)
{
    const int ultimo = cantiere.misura.oggi.year();
    for (int anno = ultimo - cantiere.misura.anniQuote + 1; anno <= ultimo; ++anno) {
        // The dues of registration are proposed from the last year's set, and a split one has no amounts of its own.
        const QDate natiDal = anno == ultimo ? QDate(anno - 32, 1, 1) : QDate();
        for (const Quota &quota : quote) {
            parametri(cantiere.db, anno, quota, natiDal);
            dovute(cantiere.db, anno, quota, natiDal);
        }
    }
    ruoli(cantiere.db);
    pagate(cantiere.db, cantiere.misura.oggi);
    if (cantiere.misura.anniQuote > 1)
        more(cantiere.db, ultimo - 1);
    ricevute(cantiere.db, ultimo);
    scelteIscrizione(cantiere.db);
}
