#include "fees/collections/statement/payments.h"

#include "core/setting_names.h"
#include "fees/common/receipts.h"
#include "registers/common/people/web_flag.h"

namespace Quote {

namespace {

Record riga(Database &db, qint64 chiave)
{
    const auto trovata = db.primaRiga(u"SELECT * FROM quote_pagate WHERE progressivo = ?"_s, chiave);
    esigi(trovata.has_value(), u"Il versamento è stato cancellato da un'altra postazione."_s);
    return *trovata;
}

Condizione dellAnno(const Versamento &versamento)
{
    return {u"cd_tip_collegio = ? AND cd_matr = ? AND cd_ann_comp = ?"_s,
            {versamento.classe, versamento.cdMatr, QString::number(versamento.anno)}};
}

void numera(const Sessione &sessione, Versamento &versamento)
{
    if (versamento.ricevuta || !sessione.impostazioni(Impostazioni::NumeratoreRicevute))
        return;
    versamento.ricevuta =
        sessione.impostazioni(Impostazioni::NumeratoreRicevutePerData)
            ? Ricevute::numeroPerData(sessione.db, versamento.classe, versamento.cdMatr, versamento.data,
                                      versamento.tipoPagamento)
            : Ricevute::ultimo(sessione.db, versamento.anno, versamento.data.year(), versamento.tipoVersamento) + 1;
}

QString marca(const Versamento &versamento)
{
    return marcaFlusso(u"EC", versamento.data) + u'-' + versamento.tipoPagamento.trimmed();
}

// A year whose payments come to nothing has no paid dues; True when that is so.
bool azzeraSeNulla(Database &db, const Versamento &versamento)
{
    const auto [dove, valori] = dellAnno(versamento);
    if (db.valore(u"SELECT SUM(ip_versatoEuro + ip_interessiEuro) FROM quote_pagate WHERE "_s + dove, valori).toBool())
        return false;
    db.esegui(u"UPDATE quote_dovute SET quota_pagataEuro = 0 WHERE "_s + dove, valori);
    return true;
}

// Without a chosen due: the first of the same amount, else the first of the year.
void AccoppiamentoAutomatico(Database &db, qint64 chiave, const Versamento &versamento, qint64 scelta)
{
    const auto [dove, valori] = dellAnno(versamento);
    const QVariant dovuta =
        db.valore(u"SELECT progressivo FROM quote_dovute WHERE %1 AND ? IN (0, progressivo) "
                  "ORDER BY ip_quotaEuro = ? DESC, CAST(pr_rata AS INTEGER), progressivo"_s.arg(dove),
                  valori, scelta, versamento.incassato);
    if (dovuta.isNull())
        return;
    db.esegui(u"UPDATE quote_pagate SET link_dovuto = ? WHERE progressivo = ?"_s, dovuta, chiave);
    db.esegui(u"UPDATE quote_dovute SET quota_pagataEuro = quota_pagataEuro + ?, link_manuale = 1, data_pagamento = "
              "(SELECT MAX(dt_versamento) FROM quote_pagate WHERE link_dovuto = ?) WHERE progressivo = ?"_s,
              versamento.incassato, dovuta, dovuta);
}

QVariantMap colonne(const Versamento &versamento)
{
    return {{u"dt_versamento"_s, versamento.data},
            {u"dt_accredito"_s, versamento.accredito},
            {u"cd_tip_pagamento"_s, testoONull(versamento.tipoPagamento)},
            {u"cd_tip_versamento"_s, testoONull(versamento.tipoVersamento)},
            {u"ip_incassatoEuro"_s, versamento.incassato.centesimi()},
            {u"ip_aggioEuro"_s, versamento.aggio.centesimi()},
            {u"ip_ivaEuro"_s, versamento.iva.centesimi()},
            {u"Causale"_s, testoONull(versamento.causale)},
            {u"nr_ricevuta"_s, versamento.ricevuta ? QVariant(*versamento.ricevuta) : QVariant()},
            {u"fl_travaso"_s, int(versamento.travasato)},
            {u"ds_supporto_mav"_s, testoONull(versamento.flusso)}};
}

} // namespace

Versamento leggiVersamento(Database &db, qint64 chiave)
{
    const Record letto = riga(db, chiave);
    const int ricevuta = letto.intero(u"nr_ricevuta");
    return {.classe = letto.testo(u"cd_tip_collegio"),
            .cdMatr = letto.intero(u"cd_matr"),
            .anno = letto.intero(u"cd_ann_comp"),
            .dovuta = letto.lungo(u"link_dovuto"),
            .data = letto.data(u"dt_versamento"),
            .accredito = letto.data(u"dt_accredito"),
            .tipoPagamento = letto.testo(u"cd_tip_pagamento"),
            .tipoVersamento = letto.testo(u"cd_tip_versamento"),
            .incassato = letto.euro(u"ip_incassatoEuro"),
            .aggio = letto.euro(u"ip_aggioEuro"),
            .iva = letto.euro(u"ip_ivaEuro"),
            .interessi = letto.euro(u"ip_interessiEuro"),
            .causale = letto.testo(u"Causale"),
            .ricevuta = ricevuta > 0 ? std::optional(ricevuta) : std::nullopt,
            .travasato = letto.vero(u"fl_travaso"),
            .flusso = letto.testo(u"ds_supporto_mav")};
}

qint64 registraVersamento(const Sessione &sessione, Versamento versamento, bool conFlusso)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    numera(sessione, versamento);
    if (conFlusso)
        versamento.flusso = marca(versamento);
    const qint64 scelta = std::exchange(versamento.dovuta, 0);
    const qint64 chiave = inserisci(db, versamento);
    if (!azzeraSeNulla(db, versamento))
        AccoppiamentoAutomatico(db, chiave, versamento, scelta);
    FlagWeb::impostaClasse(sessione, versamento.classe, versamento.cdMatr);
    transazione.conferma();
    return chiave;
}

void modificaVersamento(const Sessione &sessione, qint64 chiave, Versamento versamento, bool conFlusso)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    const Versamento prima = leggiVersamento(db, chiave);
    versamento.classe = prima.classe;
    versamento.cdMatr = prima.cdMatr;
    versamento.anno = prima.anno;
    numera(sessione, versamento);
    const bool nostra = prima.flusso.isEmpty() || prima.flusso.startsWith(u"EC-");
    versamento.flusso = conFlusso && nostra && !versamento.travasato ? marca(versamento) : prima.flusso;
    QVariantMap cambiati = soloCambiati(riga(db, chiave), colonne(versamento));
    if (cambiati.isEmpty())
        return;
    cambiati.insert(u"ip_versatoEuro"_s, versamento.versato().centesimi());
    db.aggiorna(u"quote_pagate"_s, cambiati, {u"progressivo = ?"_s, {chiave}});
    if (prima.dovuta != 0)
        RicalcolaDovuto(db, prima.dovuta);
    // A payment of nothing was tied to no due: it is now that it has an amount.
    if (!azzeraSeNulla(db, versamento) && prima.dovuta == 0 && prima.versato() == Euro())
        AccoppiamentoAutomatico(db, chiave, versamento, 0);
    FlagWeb::impostaClasse(sessione, prima.classe, prima.cdMatr);
    transazione.conferma();
}

void eliminaVersamento(const Sessione &sessione, qint64 chiave)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    const Versamento versamento = leggiVersamento(db, chiave);
    db.esegui(u"DELETE FROM quote_pagate WHERE progressivo = ?"_s, chiave);
    if (versamento.dovuta != 0)
        RicalcolaDovuto(db, versamento.dovuta);
    azzeraSeNulla(db, versamento);
    FlagWeb::impostaClasse(sessione, versamento.classe, versamento.cdMatr);
    transazione.conferma();
}

} // namespace Quote
