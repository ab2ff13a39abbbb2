/*
 * Works out late fees for dues that weren't paid in time, charges them as new dues and can delete
 * a whole run again. GeneraMore finds the dues with ritardatari, has calcola fill in the amounts
 * by the rule and lets addebita store the run and its fees, all in one transaction. The key of the
 * run is kept with each fee, and moreDi finds them by it. GeneraMore doesn't call verificaMore or
 * verificaPenali, so its caller has to run them first.
 */
#include "fees/generation/late_fees/late_fees.h"

#include "core/setting_names.h"
#include "fees/common/tying.h"
#include "platform/values/rounding.h"
#include "registers/common/people/web_flag.h"

namespace Quote {

namespace {

// esigi wants what must hold, while the checks below say what is wrong; this turns the test round
// and shows it as a warning.
void avvisaSe(bool sbagliato, const QString &testo, const QString &controllo = {})
{
    esigi(!sbagliato, testo, controllo, Icona::Avviso);
}

void verificaDataPenale(QDate giorno, const QString &controllo)
{
    avvisaSe(!giorno.isValid(), scadenzaPenaleErrata, controllo);
}

// The due date itself passes; only an earlier day is refused.
void verificaPenaleDopo(QDate giorno, QDate scadenza, const QString &controllo)
{
    avvisaSe(giorno < scadenza, u"La data della penale non può essere antecedente la data della quota!"_s, controllo);
}

Condizione iscrittiInteressati(const RichiestaMore &richiesta)
{
    // elencoSpeciale decides which of the two state columns counts.
    const QString stato = richiesta.elencoSpeciale ? u"r.cd_stato_elenco"_s : u"r.cd_stato_attuale"_s;
    // A nrAlbo of 0 takes in every register: the test is then 0 IN (0, r.nr_albo). With 2, only
    // members whose number is 2 pass. If the suspended are wanted, the last value repeats CA,
    // which excludes nothing more but keeps the number of bound values the same.
    return {u"r.fl_iscritto_elenco = ? AND ? IN (0, r.nr_albo) AND %1 NOT IN ('CA', ?)"_s.arg(stato),
            {richiesta.elencoSpeciale, richiesta.nrAlbo, richiesta.senzaSospesi ? u"SO"_s : u"CA"_s}};
}

// Without anchePagate the condition is simply open or not open. With it, soloSaldate narrows the
// settled dues to those paid from the given day on, while otherwise late payments are added to the
// open dues. That second form holds an OR, so it needs brackets wherever it is joined to other
// conditions.
Condizione nonPagataInTempo(const RichiestaMore &richiesta)
{
    Condizione condizione{richiesta.soloSaldate ? u"NOT "_s + sqlAperta : sqlAperta, {}};
    if (richiesta.anchePagate) {
        // If no day is given, the first late one counts: for a due date of 31/03, payments from
        // 01/04 on.
        condizione += {richiesta.soloSaldate ? u" AND data_pagamento >= ?"_s : u" OR data_pagamento >= ?"_s,
                       {richiesta.pagateDal.isValid() ? richiesta.pagateDal : richiesta.scadenza.addDays(1)}};
    }
    return condizione;
}

// That the member of a due "d" has a late fee of the year from a run for the same day.
const QString conMora =
    u"EXISTS (SELECT 1 FROM quote_dovute m JOIN tb_quote_mora q USING (id_quota) "
    "WHERE m.cd_tip_collegio = 'C' AND m.cd_matr = d.cd_matr AND m.cd_ann_comp = d.cd_ann_comp AND m.fl_m "
    "AND date(q.dt_scadenza) = d.dt_scadenza%1)"_s;

// The rule of 2015 asks for the second part of the late fee after 12 months.
Condizione nonAncoraAddebitata(const RichiestaMore &richiesta, QDate oggi)
{
    // For a due date of 31/03/2023, members who already have a fee are left out up to and
    // including 31/03/2024. From the next day they are taken in again. Other rules don't have this
    // filter.
    if (richiesta.regola != RegolaMora::Regolamento2015 || oggi > richiesta.scadenza.addYears(1))
        return {};
    return {u" AND NOT "_s + conMora.arg(QString()), {}};
}

// Of two such dues of one member the first counts: the other columns follow MIN.
std::vector<Mora> ritardatari(const Sessione &sessione, const RichiestaMore &richiesta, const Condizione &altra = {})
{
    // The values are bound in the order in which the parts are joined, so each part has to bring
    // its text and its values together.
    Condizione dove = Condizione{u"d.cd_tip_collegio = 'C' AND d.cd_ann_comp = ? AND d.dt_scadenza = ?"_s,
                                 {QString::number(richiesta.anno), richiesta.scadenza}}
                      + eAnche(nonPagataInTempo(richiesta)) + eAnche(iscrittiInteressati(richiesta))
                      + nonAncoraAddebitata(richiesta, sessione.dialogo.oggi()) + eAnche(altra);
    // A fee that counts from the payment is charged once for a year: any late fee of that year,
    // from whatever run, keeps the member out.
    if (richiesta.dalPagamento()) {
        dove.testo += u" AND NOT EXISTS (SELECT 1 FROM quote_dovute m WHERE m.cd_tip_collegio = 'C' "
                      "AND m.cd_matr = d.cd_matr AND m.cd_ann_comp = d.cd_ann_comp AND m.fl_m)"_s;
    }
    std::vector<Mora> more;
    // INDEXED BY makes SQLite refuse the query if quote_dovute_scadenza doesn't exist or can't be
    // used, so a change to that index or to the test on the date has to be tried against this
    // statement.
    for (const Riga &riga : sessione.db.righe(
             u"SELECT MIN(d.progressivo), r.cd_matr, r.ds_cognome, r.ds_nome, r.cd_tip_pagamento, d.ip_quotaEuro, "
             "d.ip_quota_CN_Euro, d.data_pagamento FROM quote_dovute d INDEXED BY quote_dovute_scadenza "
             "JOIN ragioniere r ON r.cd_matr = d.cd_matr WHERE %1 GROUP BY d.cd_matr "
             "ORDER BY r.ds_cognome COLLATE nomi, r.ds_nome COLLATE nomi, r.dt_nascita"_s.arg(dove.testo),
             dove.valori)) {
        // The type of payment is trimmed so that blanks count as none; addebita then takes the
        // type of the run.
        more.push_back({.cdMatr = riga.intero(u"cd_matr"),
                        .cognome = riga.testo(u"ds_cognome"),
                        .nome = riga.testo(u"ds_nome"),
                        .tipoPagamento = riga.testo(u"cd_tip_pagamento").trimmed(),
                        .quota = riga.euro(u"ip_quotaEuro"),
                        .quotaNazionale = riga.euro(u"ip_quota_CN_Euro"),
                        .pagamento = riga.data(u"data_pagamento")});
    }
    return more;
}

// Each step begins after the one before; a payment after the last has none.
Euro penaleDel(const RichiestaMore &richiesta, QDate pagamento)
{
    Euro valore;
    // For a due date of 31/03 and steps up to 30/04 and 31/05, a payment on 30/04 takes the first
    // value and one on 01/05 the second. A payment by 31/03 matches no step and gives zero.
    QDate dopo = richiesta.scadenza;
    for (const Penale &penale : richiesta.penali) {
        // The first step without a date ends the list, even if a later one has a date.
        if (!penale.fino.isValid())
            break;
        if (pagamento > dopo && pagamento <= penale.fino)
            valore = penale.valore;
        dopo = penale.fino;
    }
    return valore;
}

// Sets the parts of one fee and leaves the quota as it is. Throws if the rule counts from the
// payment and the due has no payment day, which ends the whole run.
void calcola(const RichiestaMore &richiesta, Mora &mora)
{
    // Applies one percentage to the quota and to its national part, so that the two stay in
    // proportion.
    const auto inPercentuale = [&](double percento) {
        mora.penale = percentoAlPari(mora.quota, percento);
        mora.penaleNazionale = percentoAlPari(mora.quotaNazionale, percento);
    };
    if (richiesta.dalPagamento()) {
        if (!mora.pagamento.isValid())
            throw Rifiuto(u"Attenzione, data di pagamento non trovata! (%1 %2)"_s.arg(mora.cognome, mora.nome));
        // A payment before the due date counts as 0 days, not as negative interest.
        const int giorni = std::max(int(richiesta.scadenza.daysTo(mora.pagamento)), 0);
        // The year has 365 days here, leap years included: a payment 73 days late bears a fifth of
        // the yearly interest.
        mora.interessi = percentoAlPari(mora.quota, richiesta.interessi.importo(), giorni, 365);
    }
    switch (richiesta.regola) {
    case RegolaMora::ImportoFisso: mora.penale = richiesta.importo; break;
    case RegolaMora::Percentuale: inPercentuale(richiesta.importo.importo()); break;
    case RegolaMora::Ritardo:
        // The value of the step is an amount or a percentage. In the second case it stands in
        // penale only for a moment and is then replaced by the result: a step of 10 on a quota of
        // 200 gives 20.
        mora.penale = penaleDel(richiesta, mora.pagamento);
        if (richiesta.penaliInPercentuale)
            inPercentuale(mora.penale.importo());
        break;
    case RegolaMora::Regolamento2005:
    case RegolaMora::Regolamento2015:
        // 10 per cent needs both a rule that counts from the payment and a payment after
        // scadenzaPenale; one on that very day still gets 5.
        inPercentuale(richiesta.dalPagamento() && mora.pagamento > richiesta.scadenzaPenale ? 10 : 5);
        // Here importo comes on top of the percentage, so verificaMore doesn't ask for it under
        // these rules.
        mora.aggiunta = richiesta.importo;
        break;
    }
}

int registra(Database &db, const RichiestaMore &richiesta)
{
    // The due date is stored as the start of its day, with a time, which is why conMora puts it
    // through date() before comparing. Amounts are stored in cents.
    db.inserisci(u"tb_quote_mora"_s, {{u"cd_anno"_s, richiesta.anno},
                                      {u"fl_albo"_s, richiesta.nrAlbo != 0},
                                      {u"nr_albo"_s, richiesta.nrAlbo},
                                      {u"fl_elenco"_s, richiesta.elencoSpeciale},
                                      {u"dt_scadenza"_s, richiesta.scadenza.startOfDay()},
                                      {u"dt_scadenza_mora"_s, richiesta.scadenzaMora},
                                      {u"ip_moraEuro"_s, richiesta.importo.centesimi()},
                                      {u"fl_eseguito"_s, true},
                                      {u"dt_controllo_pagamento"_s, richiesta.pagateDal}});
    // Has to be asked right after the insert, before another one changes the last key.
    return int(db.ultimaChiave());
}

void addebita(const Sessione &sessione, const RichiestaMore &richiesta, const std::vector<Mora> &more)
{
    const bool conNazionale = sessione.edizione.e({u"NEBROVA"});
    // Holds what all fees of the run share; the loop below fills in the rest for each member.
    // registra is called in this initialiser, so the run is stored before its fees and they can
    // carry its key.
    Dovuta dovuta{.anno = richiesta.anno,
                  .scadenza = richiesta.scadenzaMora,
                  .creazione = sessione.dialogo.oggi(),
                  .tipoVersamento = richiesta.tipoVersamento,
                  .mora = true,
                  .idMora = registra(sessione.db, richiesta),
                  .causale = richiesta.causale};
    const QSet<QString> ruoli = tipiARuolo(sessione.db);
    std::vector<Dovuta> dovute;
    dovute.reserve(more.size());
    for (const Mora &mora : more) {
        dovuta.cdMatr = mora.cdMatr;
        dovuta.importo = mora.importo();
        dovuta.quotaNazionale = conNazionale ? mora.penaleNazionale : Euro();
        // The member's own type of payment goes before the one entered for the run.
        dovuta.tipoPagamento = mora.tipoPagamento.isEmpty() ? richiesta.tipoPagamento : mora.tipoPagamento;
        // dovuta is used again for each member, so the data must be reset where they don't apply,
        // or those of the member before would stay.
        dovuta.ruolo = ruoli.contains(dovuta.tipoPagamento) ? richiesta.ruolo : DatiRuolo();
        dovute.push_back(dovuta);
    }
    QVariantList addebitati;
    // Equal dues are written as a group, and the keys of all groups are gathered so that tying and
    // the web flags reach everyone who was charged.
    for (const DovuteUguali &uguali : raggruppa(dovute)) {
        inserisci(sessione.db, uguali);
        addebitati += uguali.chiavi;
    }
    abbinaVersamenti(sessione.db, u"C", richiesta.anno, addebitati);
    FlagWeb::impostaTutti(sessione, u"C", addebitati);
}

} // namespace

// The order decides: the edition goes before the settings, and late payment before percentage.
// With both settings on, the rule is Ritardo and its steps are percentages. Regolamento2005 is
// never the result here.
RegolaMora regolaMora(const Sessione &sessione)
{
    if (sessione.edizione.e({u"MERIDANT"}))
        return RegolaMora::Regolamento2015;
    if (sessione.impostazioni(Impostazioni::MorePagamentiInRitardo))
        return RegolaMora::Ritardo;
    return moreInPercentuale(sessione) ? RegolaMora::Percentuale : RegolaMora::ImportoFisso;
}

bool moreInPercentuale(const Sessione &sessione)
{
    return sessione.edizione.e({u"NEBROVA"}) || sessione.impostazioni(Impostazioni::MorePercentuale);
}

// Stops at the first fault. Each date is tested for being valid before it is compared, so the
// order of the tests matters.
void verificaMore(const RichiestaMore &richiesta, QDate oggi)
{
    avvisaSe(richiesta.anno == 0, u"L'anno indicato non è corretto!"_s, u"cmbAnno"_s);
    avvisaSe(!richiesta.scadenza.isValid(), u"La data di scadenza delle quote non è corretta!"_s, u"cmbDataScadenza"_s);
    // A due date of today is refused too, as the dues can still be paid in time.
    avvisaSe(richiesta.scadenza >= oggi, u"Le quote con questa scadenza possono ancora essere pagate in tempo!"_s,
             u"cmbDataScadenza"_s);
    avvisaSe(!richiesta.scadenzaMora.isValid(), scadenzaMoraErrata, u"mskScadenzaMora"_s);
    avvisaSe(richiesta.scadenzaMora < richiesta.scadenza,
             u"La data della mora non può essere antecedente la data della quota!"_s, u"cmbDataScadenza"_s);
    switch (richiesta.regola) {
    case RegolaMora::Regolamento2005:
        verificaDataPenale(richiesta.scadenzaPenale, u"mskScadPenale"_s);
        verificaPenaleDopo(richiesta.scadenzaPenale, richiesta.scadenza, u"mskScadPenale"_s);
        break;
    case RegolaMora::Regolamento2015:
        // Without this test nonPagataInTempo would take the day after the due date, although under
        // this rule the user has to choose it.
        avvisaSe(richiesta.anchePagate && !richiesta.pagateDal.isValid(), u"La data del pagamento è obbligatoria!"_s,
                 u"cmbDataPagate"_s);
        break;
    case RegolaMora::Percentuale:
        avvisaSe(richiesta.importo <= Euro(), u"Occorre inserire la percentuale della mora!"_s);
        break;
    case RegolaMora::ImportoFisso:
        avvisaSe(richiesta.importo <= Euro(), u"Occorre inserire l'importo della mora!"_s);
        break;
    // The steps of this rule are tested by verificaPenali.
    case RegolaMora::Ritardo: break;
    }
    avvisaSe(richiesta.tipoPagamento.isEmpty(), u"Tipo di pagamento non corretto"_s, u"cmb_tip_pagamento"_s);
}

void verificaPenali(const RichiestaMore &richiesta)
{
    if (richiesta.regola != RegolaMora::Ritardo)
        return;
    const QDate prima = richiesta.penali.front().fino;
    // 3 is the number of steps, so this is true when none of them has a value. Interest alone or
    // one step alone is enough to go on.
    const bool senzaPenali = std::ranges::count(richiesta.penali, Euro(), &Penale::valore) == 3;
    verificaDataPenale(prima, u"mskDtPenale0"_s);
    avvisaSe(richiesta.interessi == Euro() && senzaPenali, u"Specificare percentuale interessi o penale!"_s,
             u"mskInteressi"_s);
    verificaPenaleDopo(prima, richiesta.scadenza, u"mskDtPenale0"_s);
}

// Gives the first type of payment of the coming run that is among tipiARuolo, or an empty text.
// The type entered for the run is tried first, which spares the search for the members. Nothing is
// stored.
QString tipoARuolo(const Sessione &sessione, const RichiestaMore &richiesta)
{
    const QSet<QString> ruoli = tipiARuolo(sessione.db);
    if (ruoli.contains(richiesta.tipoPagamento))
        return richiesta.tipoPagamento;
    for (const Mora &mora : ritardatari(sessione, richiesta)) {
        if (ruoli.contains(mora.tipoPagamento))
            return mora.tipoPagamento;
    }
    return {};
}

int conLaStessaMora(const Sessione &sessione, const RichiestaMore &richiesta)
{
    // The extra test goes into the placeholder of conMora and narrows it to runs with the same due
    // date for the late fee. The result counts members whom this run would charge once more.
    const Condizione stessa{conMora.arg(u" AND q.dt_scadenza_mora = ?"_s), {richiesta.scadenzaMora}};
    return int(ritardatari(sessione, richiesta, stessa).size());
}

std::vector<Mora> GeneraMore(const Sessione &sessione, const RichiestaMore &richiesta)
{
    Database &db = sessione.db;
    Transazione transazione(db);
    // Tells a year without dues from one in which nobody is late; the second isn't refused.
    esigi(db.esiste(u"SELECT 1 FROM quote_dovute WHERE cd_tip_collegio = 'C' AND cd_ann_comp = ?"_s,
                    QString::number(richiesta.anno)),
          u"Attenzione, non esistono quote emesse per il calcolo della mora indicata!"_s, {}, Icona::Informazione);
    std::vector<Mora> more = ritardatari(sessione, richiesta);
    for (Mora &mora : more)
        calcola(richiesta, mora);
    // Under this rule a payment can fall outside the steps and bear no interest. Such fees of zero
    // are dropped before anything is stored.
    if (richiesta.regola == RegolaMora::Ritardo)
        std::erase_if(more, [](const Mora &mora) { return mora.importo() == Euro(); });
    addebita(sessione, richiesta, more);
    transazione.conferma();
    return more;
}

// The export, the check and the deletion share this condition, so that they speak of the same
// dues. The test on fl_m keeps out dues that aren't late fees.
Condizione moreDi(int idMora)
{
    return {u"id_quota = ? AND fl_m AND cd_tip_collegio = 'C'"_s, {idMora}};
}

void verificaMoreEliminabili(Database &db, int idMora)
{
    verificaNonMovimentate(db, u"C", moreDi(idMora),
                           u"Non è possibile eliminare le more selezionate perchè sono state movimentate!"_s);
}

void eliminaMore(const Sessione &sessione, int idMora)
{
    Transazione transazione(sessione.db);
    // Repeated inside the transaction, as fees may have been paid since the caller last looked.
    verificaMoreEliminabili(sessione.db, idMora);
    // The fees go before the run that they refer to; the result names the members whose payments
    // have to be tied again.
    const QVariantList liberati = eliminaDovute(sessione, u"C", moreDi(idMora));
    // RETURNING gives the year of the run as its row is deleted, and tying needs that year.
    const int anno =
        sessione.db.valore(u"DELETE FROM tb_quote_mora WHERE id_quota = ? RETURNING cd_anno"_s, idMora).toInt();
    abbinaVersamenti(sessione.db, u"C", anno, liberati);
    transazione.conferma();
}

} // namespace Quote
