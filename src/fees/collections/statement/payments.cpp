/*
 * Stores, changes and deletes payments typed in by hand, one payment at a time. In quote_pagate a
 * payment can take several rows, one for each due it covers: the row with its key, and others that
 * carry that key in parte_di. Reading goes through sqlVersamenti, which gives the payment whole,
 * while changes and deletions gather the single rows through suoi. Each public function that
 * writes opens a transaction, changes the rows, has the affected dues recomputed where links were
 * lost, calls concludi and only then confirms. That order counts, because concludi works on the
 * rows as they have just been written.
 */
#include "fees/collections/statement/payments.h"

#include "core/setting_names.h"
#include "fees/common/receipts.h"
#include "fees/common/tying.h"
#include "registers/common/people/web_flag.h"

namespace Quote {

namespace {

// Reads from sqlVersamenti and not from quote_pagate, where the row with this key may hold only a
// part of the amount.
Record riga(Database &db, qint64 chiave)
{
    const auto trovata = db.primaRiga(u"SELECT * FROM %1 WHERE progressivo = ?"_s.arg(sqlVersamenti), chiave);
    esigi(trovata.has_value(), u"Il versamento è stato cancellato da un'altra postazione."_s);
    return *trovata;
}

// The year is bound as text, the form in which salvaScadenza writes cd_ann_comp. The values stand
// in the order of the question marks.
Condizione dellAnno(const Versamento &versamento)
{
    return {u"cd_tip_collegio = ? AND cd_matr = ? AND cd_ann_comp = ?"_s,
            {versamento.classe, versamento.cdMatr, QString::number(versamento.anno)}};
}

// Starts at FROM, so that the caller can put SELECT or DELETE in front of the same condition. With
// key 40 it takes row 40 itself and rows 41 and 42 if their parte_di is 40.
Condizione suoi(const Versamento &versamento, qint64 chiave)
{
    return Condizione{u" FROM quote_pagate WHERE "_s} + dellAnno(versamento)
           + Condizione{u" AND ? IN (progressivo, parte_di)"_s, {chiave}};
}

// Leaves the payment as it is when it already has a number, when its amount is negative (money
// given back) or when numbering is off; an amount of exactly 0 does get one. Without numbering by
// date, a last number of 57 gives 58. Callers run it inside their transaction, so that the number
// and the row are stored together.
void numera(const Sessione &sessione, Versamento &versamento)
{
    if (versamento.ricevuta || versamento.versato() < Euro()
        || !sessione.impostazioni(Impostazioni::NumeratoreRicevute))
        return;
    versamento.ricevuta =
        sessione.impostazioni(Impostazioni::NumeratoreRicevutePerData)
            ? Ricevute::numeroPerData(sessione.db, versamento.classe, versamento.cdMatr, versamento.data,
                                      versamento.tipoPagamento)
            : Ricevute::ultimo(sessione.db, versamento.anno, versamento.data.year(), versamento.tipoVersamento) + 1;
}

// The "EC" at the start is what modificaVersamento later looks for to tell these marks from others
// in the same column.
QString marca(const Versamento &versamento)
{
    return marcaFlusso(u"EC", versamento.data) + u'-' + versamento.tipoPagamento.trimmed();
}

// A year whose payments come to nothing has no paid dues.
void azzeraSeNulla(Database &db, const Versamento &versamento)
{
    // The sum over no rows is Null, which reads as false, so deleting the year's last payment
    // resets the dues too. So do a payment of 50 and a refund of 50, as they add up to 0.
    const auto [dove, valori] = dellAnno(versamento);
    if (!db.valore(u"SELECT SUM(ip_versatoEuro + ip_interessiEuro) FROM quote_pagate WHERE "_s + dove, valori).toBool())
        db.esegui(u"UPDATE quote_dovute SET quota_pagataEuro = 0 WHERE "_s + dove, valori);
}

// Has to run after the rows are final and before the transaction is confirmed. The reset comes
// before the tying, so that abbinaVersamenti starts from dues that no longer count money that is
// gone.
void concludi(const Sessione &sessione, const Versamento &versamento)
{
    azzeraSeNulla(sessione.db, versamento);
    abbinaVersamenti(sessione.db, versamento.classe, versamento.anno, {versamento.cdMatr});
    FlagWeb::impostaClasse(sessione, versamento.classe, versamento.cdMatr);
}

// The columns compared when a payment is changed. Amounts are written in cents although the column
// names end in Euro. Subject, year and ip_versatoEuro are missing here: the first two can't
// change, and modificaVersamento adds the last itself.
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
    // A number of 0 or less is taken as none, so that numera can still give the payment one when
    // it is changed.
    const int ricevuta = letto.intero(u"nr_ricevuta");
    return {.classe = letto.testo(u"cd_tip_collegio"),
            .cdMatr = letto.intero(u"cd_matr"),
            .anno = letto.intero(u"cd_ann_comp"),
            .dovuta = letto.lungo(u"dovuto_scelto"),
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

std::map<int, Euro> crediti(Database &db, const Intestatario &chi, qint64 tranne)
{
    // Rows with link_dovuto 0 are tied to no due, so their sum is what is left over. Untied rows
    // of 100 and -30 in a year give a credit of 70; with 100 and -100 the year is absent from the
    // map, not present with 0.
    const auto [suoi, valori] = chi.suoi();
    std::map<int, Euro> crediti;
    for (const Riga &anno :
         db.righe(u"SELECT cd_ann_comp, SUM(ip_versatoEuro) AS credito FROM quote_pagate WHERE "
                  "link_dovuto = 0 AND progressivo <> ? AND %1 GROUP BY 1 HAVING credito > 0"_s.arg(suoi),
                  tranne, valori))
        crediti[anno.intero(0)] = anno.euro(1);
    return crediti;
}

qint64 registraVersamento(const Sessione &sessione, Versamento versamento, bool conFlusso)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    numera(sessione, versamento);
    if (conFlusso)
        versamento.flusso = marca(versamento);
    // The row must be there before concludi, which ties the subject's payments to his dues.
    const qint64 chiave = inserisci(db, versamento);
    concludi(sessione, versamento);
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
    // A mark is replaced only if there was none or it began with "EC-"; one of another kind stays.
    // The old mark also stays when no flow is asked for or the payment has been carried over.
    const bool nostra = prima.flusso.isEmpty() || prima.flusso.startsWith(u"EC-");
    versamento.flusso = conFlusso && nostra && !versamento.travasato ? marca(versamento) : prima.flusso;
    // Compared before any row is touched: if nothing differs, the payment keeps its parts and
    // their ties. A receipt number just given by numera counts as a difference.
    QVariantMap cambiati = soloCambiati(riga(db, chiave), colonne(versamento));
    if (cambiati.isEmpty())
        return;
    // These are written even if they are not what changed, because the row that stays takes over
    // the whole payment. If 300 was split into 200 on row 40 and 100 on row 41, row 40 becomes
    // 300, tied to the due the payment was meant for, and row 41 goes.
    cambiati.insert({{u"ip_incassatoEuro"_s, versamento.incassato.centesimi()},
                     {u"ip_versatoEuro"_s, versamento.versato().centesimi()},
                     {u"link_dovuto"_s, prima.dovuta},
                     {u"parte_di"_s, 0}});
    const auto [sue, valori] = suoi(prima, chiave);
    // The links are read before the deletion, as afterwards nothing would tell which dues the
    // parts had paid.
    const std::vector<Record> parti = db.tutte(u"SELECT link_dovuto"_s + sue, valori);
    db.esegui(u"DELETE"_s + sue + u" AND progressivo <> ?"_s, valori, chiave);
    db.aggiorna(u"quote_pagate"_s, cambiati, {u"progressivo = ?"_s, {chiave}});
    // Every due that a part was tied to is recomputed, besides the one now linked, and only after
    // the rows have their new amounts. concludi can then spread the payment again.
    RicalcolaDovuto(db, prima.dovuta);
    for (const Record &parte : parti)
        RicalcolaDovuto(db, parte.lungo(0));
    concludi(sessione, versamento);
    transazione.conferma();
}

void eliminaVersamento(const Sessione &sessione, qint64 chiave)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    // Read first, because concludi still needs class, subject and year when the rows are gone.
    const Versamento versamento = leggiVersamento(db, chiave);
    const auto [sue, valori] = suoi(versamento, chiave);
    // RETURNING hands back the link of each deleted row, so one statement both removes the parts
    // and names the dues to recompute.
    for (const Record &parte : db.tutte(u"DELETE"_s + sue + u" RETURNING link_dovuto"_s, valori))
        RicalcolaDovuto(db, parte.lungo(0));
    concludi(sessione, versamento);
    transazione.conferma();
}

} // namespace Quote
