/*
 * Plays the fee deeds of a simulated office through the program's own functions and keeps the
 * notebook in step with the register. Where the program itself chooses whom to charge, the
 * expected persons are first worked out from the notebook, then the rows that were added are
 * compared with them and differences go to strano. New rows are found by their key: the highest
 * one is read before the operation, and whatever lies above it is new. A deed with nothing to act
 * on throws Saltato. Between the separate actions of one deed poi() is called, so that the earlier
 * ones stay. Amounts are kept in the notebook as whole cents.
 */
#include "office.h"

#include "fees/collections/multiple/multiple_collection.h"
#include "fees/collections/statement/payments.h"
#include "fees/collections/statement/single_dues.h"
#include "fees/common/due_creation.h"
#include "fees/files/flows/flow_reader.h"
#include "fees/files/flows/flow_recording.h"
#include "fees/files/results/mav_recording.h"
#include "fees/files/results/mav_results.h"
#include "fees/generation/late_fees/late_fees.h"
#include "fees/generation/parameters/set_checks.h"
#include "fees/generation/registration/registration_dues.h"
#include "fees/generation/yearly/rates.h"
#include "fees/generation/yearly/run.h"
#include "fees/reminders/defaulters_list.h"
#include "platform/values/files.h"

namespace Anni {

namespace {

Quote::Soggetti soggetti(const Fatto &fatto)
{
    // A word other than "special" or "trainees", the default included, ends up as Albo.
    const QString di = fatto.testo(u"of"_s, u"ravi"_s);
    return di == u"special"    ? Quote::Soggetti::Elenco
           : di == u"trainees" ? Quote::Soggetti::Praticanti
                               : Quote::Soggetti::Albo;
}

// Just the year varies. Yearly fees and late fees both take their data from here, when their
// tipoARuolo answers with something that isn't empty.
Quote::DatiRuolo ruoloDel(int anno)
{
    return {QString::number(anno), u"04"_s, u"P"_s, u"0540"_s};
}

} // namespace

// Saves the parameters, issues the fees of a year and compares the dues that appear with the
// persons whom the notebook holds to be enrolled. A year already issued for the same subjects is
// passed over.
void Ufficio::emettiAnnuali(const Fatto &fatto)
{
    using namespace Quote;
    const int anno = fatto.numero(u"year"_s);
    const qint64 centesimi = fatto.numero(u"euro"_s) * 100;
    const Soggetti di = soggetti(fatto);
    ParametriQuota set{.ambito = {anno, di}, .criteri = {.quotaUnica = true}, .importo = Euro::daCentesimi(centesimi)};
    verificaParametri(set);
    std::ignore = salvaParametri(db, set);
    // The set is read back, so that the check and the run below work with what the register holds
    // and not with what was put together here.
    set = *leggiParametri(db, set);
    if (leggiEmissione(db, set))
        throw Saltato();
    poi();
    // The choice hangs on the key alone, so a later year picks the same persons: 5, 10 and 15
    // change, 12 doesn't. The run then meets another payment type beside the "2" that it is given.
    db.esegui(u"UPDATE ragioniere SET cd_tip_pagamento = '3' WHERE cd_matr % 5 = 0"_s); // who has asked for it
    poi();
    const int rate = std::max(1, fatto.numero(u"parts"_s));
    Emissione emissione{.parametri = set, .tipoPagamento = u"2"_s};
    for (int rata = 0; rata < rate; ++rata)
        emissione.scadenze << QDate(anno, 3 + 3 * rata, 31 - (rata % 2));
    // On an empty table MAX is null and becomes 0, so that every row counts as new. It must be
    // read before emetti writes.
    const qint64 prima = db.valore(u"SELECT MAX(progressivo) FROM quote_dovute"_s).toLongLong();
    verificaNonEmessa(db, set);
    const Calcolo calcolo = calcolaQuote(sessione, emissione);
    if (!calcolo.tipoARuolo(db).isEmpty())
        emissione.ruolo = ruoloDel(anno);
    emetti(sessione, emissione, calcolo.annuali, true);

    // Fees may be issued before their year begins: for a run on 10 December 2023 for 2024 the
    // states are looked up on 1 January 2024, while a run in March 2024 uses its own day.
    const QDate giorno = std::max(fatto.giorno, QDate(anno, 1, 1));
    // Class and key together, so that a member and a trainee who bear the same number aren't taken
    // for one another.
    std::map<std::pair<QString, int>, Persona *> attesi;
    // A trainee is expected when his course is IS, or PD with a suspension that ended before the
    // day; one that ends on the day itself doesn't count. A member must have the state IS in the
    // register asked for.
    for (Persona *persona : taccuino.tutte([&](const Persona &una) {
             if (di == Soggetti::Praticanti)
                 return una.praticante()
                        && (una.corso == u"IS"
                            || (una.corso == u"PD" && una.fineSospensione.isValid() && una.fineSospensione < giorno));
             return una.iscritto() && una.stato(di == Soggetti::Elenco, giorno) == u"IS";
         }))
        attesi[{persona->classe(), persona->chiave}] = persona;
    std::set<Persona *> addebitati;
    // Several instalments give several rows for one person: each becomes a due of its own in the
    // notebook, while the set counts the person once.
    for (const Record &dovuta : db.tutte(u"SELECT * FROM quote_dovute WHERE progressivo > ?"_s, prima)) {
        const auto diChi = attesi.find({dovuta.testo(u"cd_tip_collegio"), dovuta.intero(u"cd_matr")});
        // A due for somebody unexpected is reported and left out of the notebook, so from here on
        // the notebook and the register differ about him.
        if (diChi == attesi.end()) {
            strano(fatto, u"addebita "_s + dovuta.testo(u"cd_tip_collegio") + dovuta.testo(u"cd_matr")
                              + u", che lì non è iscritto"_s);
            continue;
        }
        addebitati.insert(diChi->second);
        diChi->second->dovute.push_back({dovuta.lungo(u"progressivo"), anno, dovuta.euro(u"ip_quotaEuro").centesimi(),
                                         0, dovuta.data(u"dt_scadenza")});
    }
    for (const auto &[chiave, persona] : attesi)
        if (!addebitati.contains(persona))
            strano(fatto, u"non addebita "_s + persona->sigla);
}

// Withdraws the dues of an issued year first and deletes its parameters afterwards, as a second
// action. Without parameters or without an issue there is nothing to withdraw.
void Ufficio::ritiraEmissione(const Fatto &fatto)
{
    using namespace Quote;
    const auto set =
        leggiParametri(db, {.ambito = {fatto.numero(u"year"_s), soggetti(fatto)}, .criteri = {.quotaUnica = true}});
    if (!set || !leggiEmissione(db, *set))
        throw Saltato();
    verificaAnnullabile(db, *set);
    annullaEmissione(sessione, *set);
    // The notebook drops the dues whose rows are gone, whatever their year, instead of guessing
    // which ones the program has removed. This follows the register and doesn't check it.
    std::set<qint64> rimaste;
    for (const Record &riga : db.tutte(u"SELECT progressivo FROM quote_dovute"_s))
        rimaste.insert(riga.lungo(0));
    for (auto &[sigla, persona] : taccuino.persone)
        std::erase_if(persona.dovute, [&](const Dovuta &dovuta) { return !rimaste.contains(dovuta.chiave); });
    poi();
    std::ignore = eliminaParametri(db, *set);
}

// Creates the fees that the program proposes for those enrolled during the year, then reports
// whoever should have been proposed and wasn't.
void Ufficio::quoteDeiNuovi(const Fatto &fatto)
{
    using namespace Quote;
    const int anno = fatto.numero(u"year"_s);
    std::vector<QuotaIscrizione> quote;
    // Both registers must have their issue for the year; if one lacks it, the deed is passed over
    // before any fee is created.
    for (const Soggetti registro : {Soggetti::Albo, Soggetti::Elenco}) {
        const auto emissione = emissioneIscrizione(db, anno, registro);
        if (!emissione)
            throw Saltato();
        std::ranges::move(quoteProposte(sessione, *emissione, u"2"_s), std::back_inserter(quote));
    }
    std::set<int> attesi;
    // Two turns that share one deed are a passage from one register to the other, not a new
    // enrolment, and don't count. Someone who entered in 2024 by a deed with a single turn is
    // expected for 2024, provided that he is active and has no due of that year yet.
    for (const Persona *persona : taccuino.tutte([&](const Persona &una) {
             const bool iscritto = std::ranges::any_of(una.svolte, [&](const Svolta &svolta) {
                 const bool passaggio = std::ranges::count(una.svolte, svolta.fatto, &Svolta::fatto) > 1;
                 return svolta.tipo == Svolta::Entra && svolta.deciso.year() == anno && !passaggio;
             });
             return una.iscritto() && una.attivo(fatto.giorno) && iscritto
                    && std::ranges::none_of(una.dovute, [&](const Dovuta &dovuta) { return dovuta.anno == anno; });
         }))
        attesi.insert(persona->chiave);
    std::set<int> done;
    for (const QuotaIscrizione &quota : quote) {
        const int chiave = quota.cdMatr;
        if (!done.insert(chiave).second)
            continue; // the window shows him twice and refuses the second
        Persona *persona = nullptr;
        for (auto &[sigla, una] : taccuino.persone)
            if (una.iscritto() && una.chiave == chiave)
                persona = &una;
        if (!persona) {
            strano(fatto, u"offre un iscritto sconosciuto"_s);
            continue;
        }
        const QuotaCreata creata = creaQuotaIscrizione(sessione, quota, ScelteIscrizione::leggi(sessione.impostazioni));
        // The due date is chosen by the program, so it is read from the new row and not worked out
        // here.
        persona->dovute.push_back(
            {creata.dovuta, anno, quota.importo.centesimi(), 0,
             db.valore(u"SELECT dt_scadenza FROM quote_dovute WHERE progressivo = ?"_s, creata.dovuta).toDate()});
        attesi.erase(chiave);
        // Each fee is an action of its own: if the next one fails, those created so far stay in
        // the register and in the notebook.
        poi();
    }
    for (const int chiave : attesi)
        strano(fatto, u"non offre %1, iscritto nel %2 e senza quota"_s.arg(sigla(chiave)).arg(anno));
}

// Records a payment for a year, tied to one due or to none. The notebook is written last, so a
// refused payment leaves no trace there.
void Ufficio::versa(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    const int anno = fatto.numero(u"year"_s);
    const int quale = fatto.numero(u"due"_s);
    // The dues of that year in the order in which the notebook got them; "due" counts from zero,
    // so due=1 is the second. If there are fewer, the deed is passed over.
    std::vector<Dovuta> sue;
    std::ranges::copy_if(persona.dovute, std::back_inserter(sue),
                         [&](const Dovuta &dovuta) { return dovuta.anno == anno; });
    const bool scelta = fatto.con.contains(u"due"_s); // from its menu
    if (scelta && quale >= int(sue.size()))
        throw Saltato();
    const qint64 centesimi = fatto.numero(u"cents"_s);
    const qint64 chiave = Quote::registraVersamento(sessione,
                                                    {.classe = persona.classe(),
                                                     .cdMatr = persona.chiave,
                                                     .anno = anno,
                                                     .dovuta = scelta ? sue[size_t(quale)].chiave : 0,
                                                     .data = fatto.giorno,
                                                     .tipoPagamento = u"2"_s,
                                                     .incassato = Euro::daCentesimi(centesimi)},
                                                    false);
    persona.pagamenti.push_back({chiave, anno, centesimi, fatto.giorno});
}

// Changes the amount of the latest payment in the notebook. The same amount again would change
// nothing, so it is passed over.
void Ufficio::cambiaPagamento(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (persona.pagamenti.empty())
        throw Saltato();
    // A reference: the new amount assigned below goes straight into the notebook, so the checks
    // that may skip the deed must come before it.
    Pagamento &pagamento = persona.pagamenti.back();
    // Read whole, so that the fields other than the amount go back as they were.
    Quote::Versamento letto = Quote::leggiVersamento(db, pagamento.chiave);
    if (letto.incassato.centesimi() == fatto.numero(u"cents"_s))
        throw Saltato();
    pagamento.centesimi = fatto.numero(u"cents"_s);
    letto.incassato = Euro::daCentesimi(pagamento.centesimi);
    Quote::modificaVersamento(sessione, pagamento.chiave, letto, false);
}

// Removes the latest entry, which may also be a refund, since rendi puts its negative amounts into
// the same list.
void Ufficio::togliPagamento(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (persona.pagamenti.empty())
        throw Saltato();
    Quote::eliminaVersamento(sessione, persona.pagamenti.back().chiave);
    persona.pagamenti.pop_back();
}

// What he has paid too much.
void Ufficio::rendi(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    const int anno = fatto.numero(u"year"_s);
    const auto chi = Quote::leggiIntestatario(sessione, {.classe = persona.classe(), .cdMatr = persona.chiave});
    // The register's figure is the one given back. If the notebook has another, this is reported
    // and the deed goes on.
    const qint64 centesimi = Quote::crediti(db, chi)[anno].centesimi();
    // A negative debt is a credit: deve = -1500 gives 1500 cents, while deve = 2000 gives 0.
    if (const qint64 suoi = std::max<qint64>(-persona.deve(anno), 0); centesimi != suoi)
        strano(fatto, u"ha un credito di %1 centesimi, si possono rendere %2"_s.arg(suoi).arg(centesimi));
    if (centesimi <= 0)
        throw Saltato();
    // A refund is recorded as a payment with a negative amount, so it raises again what the year
    // owes.
    const qint64 chiave = Quote::registraVersamento(sessione,
                                                    {.classe = persona.classe(),
                                                     .cdMatr = persona.chiave,
                                                     .anno = anno,
                                                     .data = fatto.giorno,
                                                     .tipoPagamento = u"2"_s,
                                                     .incassato = Euro::daCentesimi(-centesimi)},
                                                    false);
    persona.pagamenti.push_back({chiave, anno, -centesimi, fatto.giorno});
}

// Waives what is left of the first due that the notebook has for the year. The year as a whole
// must still owe something.
void Ufficio::abbuona(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    const auto dovuta =
        std::ranges::find_if(persona.dovute, [&](const Dovuta &una) { return una.anno == fatto.numero(u"year"_s); });
    if (dovuta == persona.dovute.end() || persona.deve(dovuta->anno) <= 0)
        throw Saltato();
    Quote::Scadenza letto = Quote::leggiScadenza(db, dovuta->chiave);
    // From a due of 10000 cents with 1000 waived and 4000 paid, 5000 are left. It can be nothing
    // although the year still owes, when another due is the open one; then the deed is passed
    // over.
    const qint64 resto = (letto.importo - letto.abbuono - letto.pagato).centesimi();
    if (resto <= 0)
        throw Saltato();
    // Added to an earlier waiver, which would otherwise be lost; the date becomes that of today's
    // deed.
    letto.abbuono = letto.abbuono + Euro::daCentesimi(resto);
    letto.dataAbbuono = fatto.giorno;
    Quote::salvaScadenza(sessione, dovuta->chiave, letto);
    dovuta->abbuonato += resto;
}

// Brings into the notebook the payments that the program has written by itself. The day is the
// caller's and isn't read from the row; a row that fits nobody in the notebook is left out without
// a report.
void Ufficio::annotaPagamenti(qint64 prima, QDate giorno)
{
    for (const Record &riga : db.tutte(u"SELECT * FROM %1 WHERE progressivo > ?"_s.arg(Quote::sqlVersamenti), prima))
        for (auto &[sigla, persona] : taccuino.persone)
            if (persona.classe() == riga.testo(u"cd_tip_collegio") && persona.chiave == riga.intero(u"cd_matr"))
                persona.pagamenti.push_back({riga.lungo(u"progressivo"), riga.intero(u"cd_ann_comp"),
                                             riga.euro(u"ip_versatoEuro").centesimi(), giorno});
}

// Whoever still owes something of that year has paid it today: the list is ticked from top to bottom.
void Ufficio::riscuotiElenco(const Fatto &fatto)
{
    const int anno = fatto.numero(u"year"_s);
    const Condizione sql = Quote::sqlQuoteAperte(sessione.edizione, anno, {soggetti(fatto)});
    std::vector<Quote::DaRiscuotere> righe;
    // Takes the first rows of the program's list, at least one even if "first" is zero. Whoever
    // owes nothing by the notebook is reported but ticked all the same.
    for (const Record &riga : db.tutte(sql.testo, sql.valori))
        if (int(righe.size()) < std::max(1, fatto.numero(u"first"_s))) {
            righe.push_back({riga.lungo(u"progressivo")});
            for (const auto &[sigla, persona] : taccuino.persone)
                if (std::ranges::count(persona.dovute, riga.lungo(u"progressivo"), &Dovuta::chiave)
                    && persona.deve(anno) <= 0)
                    strano(fatto, u"chiede a "_s + sigla + u", che di quell'anno non deve nulla"_s);
        }
    if (righe.empty())
        throw Saltato();
    // Must be read before the collection starts. The guard below then notes just the new payments,
    // whether riscuoti returns or throws.
    const qint64 prima = db.valore(u"SELECT MAX(progressivo) FROM quote_pagate"_s).toLongLong();
    const auto annota = qScopeGuard([&] { // what was collected before an error stays
        annotaPagamenti(prima, fatto.giorno);
        poi();
    });
    Quote::riscuoti(sessione, righe, fatto.giorno, false);
}

// Issues late fees for one deadline. Here "of" is a date and not a kind of subject.
void Ufficio::emettiMore(const Fatto &fatto)
{
    using namespace Quote;
    const int anno = fatto.numero(u"year"_s);
    const QDate fino = fatto.data(u"of"_s);
    RichiestaMore richiesta{.regola = regolaMora(sessione),
                            .anno = anno,
                            .scadenza = fino,
                            .scadenzaMora = fatto.giorno.addMonths(1),
                            .importo = Euro::daCentesimi(1000),
                            .tipoPagamento = u"2"_s};
    verificaMore(richiesta, fatto.giorno);
    verificaPenali(richiesta);
    if (!tipoARuolo(sessione, richiesta).isEmpty())
        richiesta.ruolo = ruoloDel(anno);
    // Who also owed something before then has perhaps paid that: the notebook doesn't know which due a payment was for.
    const auto incerta = [&](const Persona &una) {
        // With dues on 31 March and 30 June and late fees for 30 June, a single payment may have
        // settled either. Such a person is neither expected nor reported.
        return std::ranges::any_of(una.dovute,
                                   [&](const Dovuta &dovuta) { return dovuta.anno == anno && dovuta.fino < fino; });
    };
    std::set<int> attesi;
    for (const Persona *persona : taccuino.tutte([&](const Persona &una) {
             // Payments of the year are subtracted whichever due they were for: 10000 cents due,
             // 2000 waived and 5000 paid leave 3000, so a late fee is expected. Besides, one due
             // must fall exactly on that deadline and the person must be present on the day of the
             // deed.
             qint64 scaduto = 0; // of what was to be paid by that day
             for (const Dovuta &dovuta : una.dovute)
                 scaduto += dovuta.anno == anno && dovuta.fino <= fino ? dovuta.centesimi - dovuta.abbuonato : 0;
             for (const Pagamento &pagamento : una.pagamenti)
                 scaduto -= pagamento.anno == anno ? pagamento.centesimi : 0;
             return una.iscritto() && una.presente(false, fatto.giorno) && scaduto > 0 && !incerta(una)
                    && std::ranges::any_of(una.dovute, [&](const Dovuta &dovuta) { return dovuta.fino == fino; });
         }))
        attesi.insert(persona->chiave);
    const qint64 prima = db.valore(u"SELECT MAX(progressivo) FROM quote_dovute"_s).toLongLong();
    GeneraMore(sessione, richiesta);
    for (const Record &dovuta : db.tutte(u"SELECT * FROM quote_dovute WHERE progressivo > ?"_s, prima)) {
        const int chiave = dovuta.intero(u"cd_matr");
        for (auto &[sigla, persona] : taccuino.persone)
            if (persona.iscritto() && persona.chiave == chiave) {
                // erase both asks and ticks off: a second late fee for the same person finds
                // nothing and is reported too. Unlike in emettiAnnuali, a reported due is still
                // noted.
                if (!attesi.erase(chiave) && !incerta(persona))
                    strano(fatto, u"addebita "_s + sigla + u", che a quel giorno non deve nulla"_s);
                persona.dovute.push_back({dovuta.lungo(u"progressivo"), anno, dovuta.euro(u"ip_quotaEuro").centesimi(),
                                          0, dovuta.data(u"dt_scadenza"), true});
            }
    }
    // Whoever is left was expected and got no late fee.
    for (const int chiave : attesi)
        strano(fatto, u"non addebita "_s + sigla(chiave) + u", che deve"_s);
}

// Gives one reminder step, 1 at least, to those on the program's own list of defaulters for a
// single year. Nothing goes into the notebook, since debts and payments don't change.
void Ufficio::sollecita(const Fatto &fatto)
{
    const int anno = fatto.numero(u"year"_s);
    Quote::FiltriMorosi filtro;
    filtro.scelta.dallAnno = filtro.scelta.allAnno = anno;
    filtro.scelta.soloMorosi = filtro.scelta.soloScaduti = true;
    const Condizione sql = Quote::sqlMorosi(sessione, filtro);
    const std::vector<Record> righe = db.tutte(sql.testo, sql.valori);
    if (righe.empty())
        throw Saltato();
    Quote::AssegnaStatoSollecito(db, righe, std::max(1, fatto.numero(u"step"_s)), true);
}

// The bank's file: these dues have been paid at the counter, each with its own amount.
void Ufficio::leggiBanca(const Fatto &fatto)
{
    const int anno = fatto.numero(u"year"_s);
    // Builds one record of 120 characters, padded with blanks. Positions count from 1, hence the
    // -1: {2, "IM"} fills the second and third characters. A value overwrites as many blanks as it
    // is long, so the length holds as long as it fits.
    const auto tracciato = [](std::initializer_list<std::pair<int, QByteArray>> campi) {
        QByteArray testo(120, ' ');
        for (const auto &[position, valore] : campi)
            testo.replace(position - 1, valore.size(), valore);
        return testo + "\r\n";
    };
    const QByteArray pagato = fatto.giorno.toString(u"ddMMyy"_s).toLatin1();
    QByteArray file = tracciato({{2, "IM"}, {14, pagato}, {20, "BANCA" + pagato}});
    int righe = 0;
    // Dues with no payment and no waiver, oldest key first, at most as many as "first" says and at
    // least one. Each becomes four records, and the one with "51" carries the key of the due.
    for (const Record &dovuta :
         db.tutte(u"SELECT * FROM quote_dovute WHERE cd_ann_comp = ? AND quota_pagataEuro = 0 AND "
                  "ip_abbuonoEuro = 0 ORDER BY progressivo"_s,
                  QString::number(anno))) {
        if (++righe > std::max(1, fatto.numero(u"first"_s)))
            break;
        // "more" shifts every amount in the file, so one due can be paid in excess or, with a
        // negative number, in part.
        const qint64 centesimi = dovuta.euro(u"ip_quotaEuro").centesimi() + fatto.numero(u"more"_s);
        // The amount is in cents, filled with zeros to 13 digits: 12345 becomes 0000000012345.
        file += tracciato({{2, "14"},
                           {11, pagato},
                           {23, pagato},
                           {29, "07000"},
                           {34, QByteArray::number(centesimi).rightJustified(13, '0')},
                           {97, "41"}})
                + tracciato({{2, "30"}})
                + tracciato({{2, "51"}, {11, QByteArray::number(dovuta.lungo(u"progressivo"))}})
                + tracciato({{2, "70"}});
    }
    if (righe == 0)
        throw Saltato();
    const QString percorso = m_cartella.filePath(u"esiti.txt"_s);
    scriviFile(percorso, file);
    const QString tabella = Quote::nuovaTabellaMav(segretaria.adesso());
    Quote::LeggiFileMav(sessione, percorso, tabella);
    // The other desk gets its turn between the reading of the file and the update of the dues,
    // when the data read may already be out of date.
    allAltraScrivania();
    // Read after the other desk's turn; otherwise its payments would be taken for those of the
    // file and noted here as well.
    const qint64 prima = db.valore(u"SELECT MAX(progressivo) FROM quote_pagate"_s).toLongLong();
    Quote::AggiornaQuoteMav(sessione, tabella, Quote::MetodoMav::DallaMenoRecente, u"2"_s);
    annotaPagamenti(prima, fatto.giorno);
}

// A list of payments, the first of them of more or less than is owed. What doesn't fit is taken as it is.
void Ufficio::leggiFlusso(const Fatto &fatto)
{
    using namespace Quote;
    const QString anno = QString::number(fatto.numero(u"year"_s));
    QString file = u"CodiceFiscale;CognomeNome;Anno;DataVersamento;Importo\n"_s;
    int righe = 0;
    // One row for each member, with the rest of all his dues of the year added up; whoever has
    // nothing left to pay is not in the list.
    for (const Record &dovuta :
         db.tutte(u"SELECT cd_fiscale, SUM(ip_quotaEuro - quota_pagataEuro - ip_abbuonoEuro) AS resto "
                  "FROM quote_dovute d JOIN ragioniere r ON r.cd_matr = d.cd_matr AND r.cd_matr > 0 "
                  "WHERE cd_tip_collegio = 'C' AND cd_ann_comp = ? GROUP BY d.cd_matr HAVING resto > 0"_s,
                  anno)) {
        if (++righe > std::max(1, fatto.numero(u"first"_s)))
            break;
        // Just the first row is altered: with a rest of 100 euros and more=500 he pays 105, and
        // the others pay exactly what they owe.
        const Euro importo = dovuta.euro(1) + Euro::daCentesimi(righe == 1 ? fatto.numero(u"more"_s) : 0);
        file += u"%1;;%2;%3;%4\n"_s.arg(dovuta.testo(0), anno, fatto.giorno.toString(u"dd/MM/yyyy"_s), importo.testo());
    }
    if (righe == 0)
        throw Saltato();
    const QString percorso = m_cartella.filePath(u"flusso.csv"_s);
    scriviFile(percorso, file.toUtf8());
    // The name needs its Quote:: in spite of the using above, because inside the class the member
    // leggiFlusso hides it.
    Flusso flusso(sessione, {}, Quote::leggiFlusso(sessione, TracciatoFlusso::Generico, percorso));
    allAltraScrivania();
    const qint64 prima = db.valore(u"SELECT MAX(progressivo) FROM quote_pagate"_s).toLongLong();
    // Rows in error are settled and the recording is tried again until it returns nothing more to
    // settle.
    do {
        // Goes through a copy of the rows, so that applica may change the flow's own without
        // disturbing the loop.
        for (const auto &[id, riga] : std::map(flusso.righe())) {
            // An error that offers more than one solution is accepted as it is; where there is no
            // such choice the row is excluded.
            if (riga.errata())
                flusso.applica(id, soluzioniPer(riga.CodErrore).size() > 1 ? Soluzione::Accetta : Soluzione::Escludi,
                               false);
        }
    } while (!registraFlusso(sessione, flusso).isEmpty());
    annotaPagamenti(prima, fatto.giorno);
}

// A due entered by hand, and one that should not have been.
void Ufficio::addebita(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    const int anno = fatto.numero(u"year"_s);
    const qint64 centesimi = fatto.numero(u"euro"_s) * 100;
    Quote::Scadenza dovuta;
    dovuta.classe = persona.classe();
    dovuta.cdMatr = persona.chiave;
    dovuta.anno = anno;
    dovuta.importo = Euro::daCentesimi(centesimi);
    // Qt keeps to the last day of a shorter month: a due entered on 31 January falls on the last
    // of February.
    dovuta.scadenza = fatto.giorno.addMonths(1);
    dovuta.tipoPagamento = u"2"_s;
    // Key 0 stands for a new due; abbuona passes the key of an existing one to the same function.
    Quote::salvaScadenza(sessione, 0, dovuta);
    // The key of the new due is read back as the person's highest, so nothing may add another due
    // for him between the saving and this query.
    persona.dovute.push_back(
        {db.valore(u"SELECT MAX(progressivo) FROM quote_dovute WHERE cd_tip_collegio = ? AND cd_matr = ?"_s,
                   persona.classe(), persona.chiave)
             .toLongLong(),
         anno, centesimi, 0, dovuta.scadenza});
}

// Removes the due that the notebook got last for this person, which may also come from a yearly
// run or a late fee.
void Ufficio::togliAddebito(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (persona.dovute.empty())
        throw Saltato();
    const Dovuta dovuta = persona.dovute.back();
    // The notebook doesn't know which due a payment was for, so any payment of that year, even a
    // refund, is enough to leave the due alone.
    if (std::ranges::any_of(persona.pagamenti, [&](const Pagamento &una) { return una.anno == dovuta.anno; }))
        throw Saltato();
    Quote::eliminaScadenza(sessione, dovuta.chiave);
    persona.dovute.pop_back();
}

} // namespace Anni
