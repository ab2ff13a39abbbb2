/*
 * Reads, saves and deletes single rows of quote_dovute, and looks up whether a year's run has a
 * reduced national share. Saving and deleting each use one transaction, which has abbinaVersamenti
 * go over the subject's payments for that year before it is confirmed, since a new amount or a
 * missing due changes what the payments can cover. A save inserts when the key is 0 and otherwise
 * updates just the columns that differ.
 */
#include "fees/collections/statement/single_dues.h"

#include "fees/common/tying.h"
#include "registers/common/people/web_flag.h"

namespace Quote {

namespace {

// Both reading and updating start here, so a row deleted in the meantime stops either of them
// before anything is written.
Record riga(Database &db, qint64 chiave)
{
    const auto trovata = db.primaRiga(u"SELECT * FROM quote_dovute WHERE progressivo = ?"_s, chiave);
    esigi(trovata.has_value(), u"La quota è stata cancellata da un'altra postazione."_s);
    return *trovata;
}

// The columns that an insert and an update have in common. Subject, year and amount paid are left
// out, so an update can't move a due to someone else or alter what was paid on it. A missing
// national share is stored as 0, and amounts go in as cents.
QVariantMap colonne(const Scadenza &scadenza)
{
    return {{u"pr_rata"_s, QString::number(scadenza.rata)},
            {u"ip_quotaEuro"_s, scadenza.importo.centesimi()},
            {u"ip_abbuonoEuro"_s, scadenza.abbuono.centesimi()},
            {u"dt_abbuono"_s, scadenza.dataAbbuono},
            {u"dt_scadenza"_s, scadenza.scadenza},
            {u"cd_tip_pagamento"_s, testoONull(scadenza.tipoPagamento)},
            {u"cd_tip_versamento"_s, testoONull(scadenza.tipoVersamento)},
            {u"anno_emissione_ruolo"_s, testoONull(scadenza.ruolo.anno)},
            {u"mese_emissione_ruolo"_s, testoONull(scadenza.ruolo.mese)},
            {u"cd_tipo_ruolo"_s, testoONull(scadenza.ruolo.tipo)},
            {u"cd_tributo"_s, testoONull(scadenza.ruolo.tributo)},
            {u"Causale"_s, testoONull(scadenza.causale)},
            {u"fl_m"_s, int(scadenza.mora)},
            {u"fl_travaso"_s, int(scadenza.travasata)},
            {u"fl_quota_agevolata_cn"_s, int(scadenza.nazionaleAgevolata)},
            {u"ip_quota_CN_Euro"_s, scadenza.quotaNazionale.value_or(Euro()).centesimi()}};
}

} // namespace

Scadenza leggiScadenza(Database &db, qint64 chiave)
{
    const Record letta = riga(db, chiave);
    // The inner braces fill the Dovuta base, and the last three values fill the members of
    // Scadenza in the order of their declaration. The number of instalments, which only an insert
    // writes, is not read back. The national share has a value after reading even when it is 0.
    return {{.classe = letta.testo(u"cd_tip_collegio"),
             .cdMatr = letta.intero(u"cd_matr"),
             .anno = letta.intero(u"cd_ann_comp"),
             .rata = letta.intero(u"pr_rata"),
             .importo = letta.euro(u"ip_quotaEuro"),
             .quotaNazionale = letta.euro(u"ip_quota_CN_Euro"),
             .nazionaleAgevolata = letta.vero(u"fl_quota_agevolata_cn"),
             .scadenza = letta.data(u"dt_scadenza"),
             .tipoPagamento = letta.testo(u"cd_tip_pagamento"),
             .tipoVersamento = letta.testo(u"cd_tip_versamento"),
             .ruolo = {letta.testo(u"anno_emissione_ruolo"), letta.testo(u"mese_emissione_ruolo"),
                       letta.testo(u"cd_tipo_ruolo"), letta.testo(u"cd_tributo")},
             .mora = letta.vero(u"fl_m"),
             .travasata = letta.vero(u"fl_travaso"),
             .causale = letta.testo(u"Causale")},
            letta.euro(u"ip_abbuonoEuro"),
            letta.data(u"dt_abbuono"),
            letta.euro(u"quota_pagataEuro")};
}

void salvaScadenza(const Sessione &sessione, qint64 chiave, const Scadenza &scadenza)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    QVariantMap valori = colonne(scadenza);
    if (chiave == 0) {
        // Written once, when the due is created; no update touches these columns.
        valori.insert({{u"cd_tip_collegio"_s, scadenza.classe},
                       {u"cd_matr"_s, scadenza.cdMatr},
                       {u"cd_ann_comp"_s, QString::number(scadenza.anno)},
                       {u"max_rata"_s, scadenza.rate},
                       {u"dt_creazione"_s, sessione.dialogo.oggi()}});
        db.inserisci(u"quote_dovute"_s, valori);
    } else {
        const Record prima = riga(db, chiave);
        valori = soloCambiati(prima, valori);
        // Leaving here skips the tying and the web mark as well, since nothing that they depend on
        // has changed.
        if (valori.isEmpty())
            return;
        db.aggiorna(u"quote_dovute"_s, valori, {u"progressivo = ?"_s, {chiave}});
        // Amount and date paid are passed as they were before the update, because the edit
        // concerns the due and not its payments.
        segnaPagata(db, chiave, prima.euro(u"quota_pagataEuro"), prima.data(u"data_pagamento"));
    }
    abbinaVersamenti(db, scadenza.classe, scadenza.anno, {scadenza.cdMatr});
    FlagWeb::impostaClasse(sessione, scadenza.classe, scadenza.cdMatr);
    transazione.conferma();
}

void eliminaScadenza(const Sessione &sessione, qint64 chiave)
{
    Transazione transazione(sessione.db);
    // Read before the deletion, which takes away the class, subject and year that the tying needs
    // afterwards.
    const Scadenza eliminata = leggiScadenza(sessione.db, chiave);
    eliminaDovute(sessione, eliminata.classe, {u"progressivo = ?"_s, {chiave}});
    abbinaVersamenti(sessione.db, eliminata.classe, eliminata.anno, {eliminata.cdMatr});
    transazione.conferma();
}

std::optional<bool> conQuotaAgevolata(Database &db, const QString &classe, int anno)
{
    // The class picks the flag that a run must have: 'P' the trainees' one, 'A' fl_stp, and any
    // other class fl_albo or fl_elenco. A run with none of the four flags set also counts for
    // those other classes, but not for 'P' or 'A'.
    const auto emissione =
        db.primaRiga(u"SELECT qa_quotaEuro FROM quote_param WHERE cd_anno = ? AND CASE ? WHEN 'P' THEN fl_praticante "
                     "WHEN 'A' THEN fl_stp ELSE fl_albo OR fl_elenco OR NOT (fl_praticante OR fl_stp) END"_s,
                     anno, classe);
    // A run whose qa_quotaEuro is 0 gives false, which is not the same as no run at all.
    return emissione ? std::optional(emissione->vero(0)) : std::nullopt;
}

} // namespace Quote
