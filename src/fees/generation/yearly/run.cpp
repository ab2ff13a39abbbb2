/*
 * Writes a yearly run into the database and takes it back again. emetti records a heading in
 * quote_param, writes the dues instalment by instalment under the heading's number and then ties
 * payments to them. annullaEmissione finds the same dues through dovuteDi, deletes them and
 * removes the heading last. Each does its checks and its writing inside one transaction, so the
 * heading and its dues come and go together.
 */
#include "fees/generation/yearly/run.h"

#include "fees/common/tying.h"
#include "platform/values/long_work.h"
#include "platform/values/refusal.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/web_flag.h"

namespace Quote {

namespace {

// Builds the quote_param row: the columns of the scope, then the terms of the run, with amounts in
// cents. leggiEmissione reads several of these columns back by name, so a name changed here must
// change there too. Of the due dates only their number is kept, under Rate.
QVariantMap testata(const Emissione &emissione, const DatiRuolo &ruolo, int idEmissione, QDate oggi)
{
    const Agevolazione &agevolata = emissione.nazionaleAgevolata;
    QVariantMap valori = emissione.parametri.ambito.colonne();
    valori.insert({{u"tipo"_s, emissione.parametri.tipo},
                   {u"Rate"_s, emissione.scadenze.size()},
                   {u"data_emissione"_s, oggi},
                   {u"id_emissione"_s, idEmissione},
                   {u"Stato"_s, u"0"_s},
                   {u"tipo_pagamento"_s, emissione.tipoPagamento},
                   {u"cd_anno_ruolo"_s, testoONull(ruolo.anno)},
                   {u"cd_mese_ruolo"_s, testoONull(ruolo.mese)},
                   {u"cd_tipo_ruolo"_s, testoONull(ruolo.tipo)},
                   {u"cd_tributo_ruolo"_s, testoONull(ruolo.tributo)},
                   {u"data_delibera_contr"_s, emissione.deliberaContributo},
                   {u"quota_contributoEuro"_s, emissione.contributo.centesimi()},
                   {u"data_delibera_naz"_s, emissione.deliberaNazionale},
                   {u"quota_nazionaleEuro"_s, emissione.nazionale.centesimi()},
                   {u"qa_anno_ini"_s, agevolata.dal},
                   {u"qa_anno_fin"_s, agevolata.al},
                   {u"qa_dt_nascita"_s, agevolata.nascita},
                   {u"qa_quotaEuro"_s, agevolata.importo.centesimi()}});
    return valori;
}

// Takes the group by value because it overwrites the amount, due date and instalment number for
// each row it writes; the caller's copy keeps the yearly fee.
void scriviRate(Database &db, DovuteUguali uguali, const QList<QDate> &scadenze, const std::function<void()> &scritta)
{
    Dovuta &dovuta = uguali.dovuta;
    dovuta.rate = int(scadenze.size());
    dovuta.rata = 0;
    // inRate runs once, before the first pass, so it still sees the yearly amount that the loop
    // then replaces with each part.
    for (const Euro importo : inRate(dovuta.importo, dovuta.rate)) {
        dovuta.importo = importo;
        // The increment does two jobs: the first pass reads scadenze[0] and leaves rata at 1, so
        // instalments are numbered from 1 while the list is read from 0.
        dovuta.scadenza = scadenze[dovuta.rata++];
        inserisci(db, uguali);
        scritta();
    }
}

// Older dues don't name their run: they are known by its year, type and day, and by the list that their subject is on
// today.
Condizione dovuteDi(Database &db, const ParametriQuota &parametri, int nrAlbo)
{
    const Condizione dove = parametri.dove();
    const auto emissione =
        db.primaRiga(u"SELECT id_emissione, data_emissione FROM quote_param WHERE "_s + dove.testo, dove.valori);
    // Without a heading the condition is a plain false, so whoever uses it finds no dues.
    if (!emissione)
        return {u"0"_s, {}};
    // A run with a number is known by that alone; nrAlbo plays no part here.
    if (const int id = emissione->intero(0); id != 0)
        return {u"id_emissione = ?"_s, {id}};
    const Soggetti soggetti = parametri.ambito.soggetti;
    const TabellaPersona tabella = tabellaPersona(classe(soggetti));
    // The values must stay in the order of the question marks, which run through both pieces of
    // text: list flag and register first, then class, year, type and day.
    Condizione persone{u"cd_matr IN (SELECT %1 FROM %2"_s.arg(tabella.chiave, tabella.nome), {}};
    // An nrAlbo of 0 accepts people of every register, since 0 is itself in the list it is
    // compared with.
    if (iscritti(soggetti))
        persone += {u" WHERE fl_iscritto_elenco = ? AND ? IN (0, nr_albo)"_s, {soggetti == Soggetti::Elenco, nrAlbo}};
    // Asking for id_emissione = 0 keeps out the dues of numbered runs that share the same year and
    // type.
    return persone
           + Condizione{
               u") AND cd_tip_collegio = ? AND cd_ann_comp = ? AND tipo = ? AND NOT fl_m AND id_emissione = 0 "
               "AND ? IN (dt_creazione, '')"_s,
               {classe(soggetti), QString::number(parametri.ambito.anno), parametri.tipo, emissione->testo(1)}};
}

} // namespace

std::optional<Emissione> leggiEmissione(Database &db, const ParametriQuota &parametri)
{
    const Condizione dove = parametri.dove();
    const auto riga = db.primaRiga(u"SELECT * FROM quote_param WHERE "_s + dove.testo, dove.valori);
    if (!riga)
        return std::nullopt;
    // The number of instalments is held between 1 and rateMassime: a stored 0 gives one empty
    // date, a stored 15 gives twelve. The roll, the reason and the payment method are not read
    // back and keep their defaults.
    return Emissione{.parametri = parametri,
                     .contributo = riga->euro(u"quota_contributoEuro"),
                     .deliberaContributo = riga->data(u"data_delibera_contr"),
                     .nazionale = riga->euro(u"quota_nazionaleEuro"),
                     .deliberaNazionale = riga->data(u"data_delibera_naz"),
                     .nazionaleAgevolata = {riga->intero(u"qa_anno_ini"), riga->intero(u"qa_anno_fin"),
                                            riga->data(u"qa_dt_nascita"), riga->euro(u"qa_quotaEuro")},
                     .scadenze = QList<QDate>(std::clamp(riga->intero(u"Rate"), 1, rateMassime)),
                     .tipoPagamento = riga->testo(u"tipo_pagamento")};
}

void verificaNonEmessa(Database &db, const ParametriQuota &parametri)
{
    if (leggiEmissione(db, parametri))
        throw Rifiuto(u"Quote già generate con questi parametri!"_s);
}

std::vector<Euro> inRate(Euro totale, int rate)
{
    // Adding rate before dividing by twice the rate rounds half up in whole cents. 5.00 in three
    // parts gives (1000 + 3) / 6 = 167 cents, so 1.67, 1.67 and a last part of 1.66. rate must be
    // at least 1, or this divides by zero.
    const Euro parte = Euro::daCentesimi((2 * totale.centesimi() + rate) / (2 * rate));
    std::vector<Euro> importi(size_t(rate), parte);
    importi.back() = totale - parte * (rate - 1);
    return importi;
}

void emetti(const Sessione &sessione, const Emissione &emissione, const std::vector<Dovuta> &annuali, bool pubblica,
            const std::function<void(int)> &avanza)
{
    Database &db = sessione.db;
    LavoroLungo lavoro(u"Generazione delle quote"_s, 100);
    // Dues that are alike travel as one group with the keys of its subjects, so the instalments
    // are worked out once for each group.
    std::vector<DovuteUguali> gruppi = raggruppa(annuali);
    Transazione transazione(db);
    verificaNonEmessa(db, emissione.parametri);
    const QSet<QString> aRuolo = tipiARuolo(db);
    // When the run's own payment kind goes by roll, everybody's dues carry the roll and the
    // heading records it. Otherwise only the groups whose own kind is by roll get it, and the
    // heading's roll stays empty.
    const bool tutte = aRuolo.contains(emissione.tipoPagamento);
    // Numbers start at 1 even in an empty table; 0 is what dovuteDi takes as the mark of dues that
    // don't name their run.
    const int idEmissione = db.valore(u"SELECT COALESCE(MAX(id_emissione), 0) + 1 FROM quote_param"_s).toInt();
    db.inserisci(u"quote_param"_s,
                 testata(emissione, tutte ? emissione.ruolo : DatiRuolo(), idEmissione, sessione.dialogo.oggi()));
    QVariantList addebitati;
    qsizetype scritte = 0;
    for (DovuteUguali &uguali : gruppi) {
        uguali.dovuta.idEmissione = idEmissione;
        if (tutte || aRuolo.contains(uguali.dovuta.tipoPagamento))
            uguali.dovuta.ruolo = emissione.ruolo;
        scriviRate(db, uguali, emissione.scadenze, [&] {
            scritte += uguali.chiavi.size();
            // Counts dues, not groups: with 200 subjects in 3 instalments, the first instalment of
            // a group of 50 gives 5000 / 600, so 8 percent. With no subjects there are no groups,
            // and the division is never reached.
            const int percento = int(scritte * 100 / (std::ssize(annuali) * emissione.scadenze.size()));
            lavoro.vaiA(percento);
            if (avanza)
                avanza(percento);
        });
        addebitati += uguali.chiavi;
    }
    const QString di = classe(emissione.parametri.ambito.soggetti);
    // Comes after the loop because the payments are tied to dues that must already be written.
    abbinaVersamenti(db, di, emissione.parametri.ambito.anno, addebitati);
    if (pubblica)
        FlagWeb::impostaTutti(sessione, di, addebitati);
    transazione.conferma();
}

void verificaAnnullabile(Database &db, const ParametriQuota &parametri)
{
    // Passes 0 as the register, so for dues without a run number the check covers every register,
    // while domandaAnnulla and annullaEmissione keep to the one in the scope.
    verificaNonMovimentate(db, classe(parametri.ambito.soggetti), dovuteDi(db, parametri, 0),
                           u"Non è possibile eliminare le quote selezionate perchè sono state movimentate!"_s);
}

QString domandaAnnulla(Database &db, const ParametriQuota &parametri)
{
    return conAbbuoni(db, dovuteDi(db, parametri, parametri.ambito.nrAlbo),
                      u"Confermi la cancellazione delle quote relative ai parametri selezionati?"_s);
}

void annullaEmissione(const Sessione &sessione, const ParametriQuota &parametri)
{
    Database &db = sessione.db;
    const Condizione emissione = parametri.dove();
    Transazione transazione(db);
    // Checked again within the transaction, since a due may have been paid while the user was
    // being asked.
    verificaAnnullabile(db, parametri);
    const QString di = classe(parametri.ambito.soggetti);
    // The dues must go before the heading: dovuteDi looks the heading up, and once that is deleted
    // it would match nothing. The subjects handed back then have their payments tied anew.
    const QVariantList liberati = eliminaDovute(sessione, di, dovuteDi(db, parametri, parametri.ambito.nrAlbo));
    abbinaVersamenti(db, di, parametri.ambito.anno, liberati);
    if (parametri.tipo == u"P")
        db.aggiorna(u"tb_quote_mora"_s, {{u"fl_eseguito"_s, false}}, parametri.ambito.more());
    db.esegui(u"DELETE FROM quote_param WHERE "_s + emissione.testo, emissione.valori);
    transazione.conferma();
}

} // namespace Quote
