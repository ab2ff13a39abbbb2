/*
 * Finds who owes a year's fee and collects for each of them the data the fee may depend on.
 * leggi() chooses the reader: members are first selected through their status history and then
 * completed from their table, while trainees and companies are selected by SQL alone. These
 * selections judge status on the day given by giornoDelleQuote(). The list of suspended people
 * comes from reading a second time with the suspended let in and taking away those already found.
 */
#include "fees/generation/yearly/payers.h"

#include "platform/values/format.h"
#include "platform/values/refusal.h"
#include "registers/common/people/member.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/status/history.h"
#include "registers/common/status/traineeship.h"

namespace Quote {

namespace {

// Of trainees and companies, who stay suspended until somebody enters the end: they owe from the day after the last
// one.
Condizione attivi(const QString &colonnaStato, const QString &fineSospensione, const Sessione &sessione,
                  const Emissione &emissione)
{
    const QDate giorno = giornoDelleQuote(sessione, emissione.parametri.ambito.anno);
    // The first bound value switches the date test off: when the run includes the suspended, all
    // of them pass. Otherwise the suspension must have ended before the day: for 2025-01-01 an end
    // on 2024-12-31 passes and one on 2025-01-01 does not. A NULL end makes the comparison NULL,
    // so an open suspension stays out. The outer brackets let callers append further AND
    // conditions.
    return {u"(%1 = 'IS' OR %1 IN ('SO', 'PD', 'IN') AND (? OR %2 < ?))"_s.arg(colonnaStato, fineSospensione),
            {emissione.sospesi, giorno}};
}

// Register number 0 stands for no restriction. The text begins with AND, so it can only follow
// another condition.
Condizione nellAlbo(const Emissione &emissione)
{
    const int nrAlbo = emissione.parametri.ambito.nrAlbo;
    return nrAlbo == 0 ? Condizione() : Condizione{u" AND nr_albo = ?"_s, {nrAlbo}};
}

// The result is pasted into the SELECT as SQL, so it must stay a fixed text and never carry user
// input. A NULL key reaches rigaDi() as missing data: category 0 is turned into NULL for that
// reason, whereas a missing court becomes 0 and can still match a row.
QString espressioneChiave(Suddivisione suddivisione)
{
    switch (suddivisione) {
    case Suddivisione::Tribunale: return u"COALESCE(codice_trib, 0)"_s;
    case Suddivisione::Sezione: return u"UPPER(TRIM(\"Set\"))"_s;
    case Suddivisione::StatoCassa: return u"iscr_eppi"_s;
    case Suddivisione::Categoria: return u"NULLIF(cd_categoria, 0)"_s;
    case Suddivisione::Nessuna: break;
    }
    return u"NULL"_s;
}

// The column holds a date, or a year alone, or any text.
int annoDi(const QString &testo)
{
    bool numero = false;
    // Succeeds only when the whole text is a number, so "1998" is taken as a year and "1998-07-15"
    // goes on to the date readings.
    const int anno = testo.toInt(&numero);
    if (numero)
        return anno;
    // What dataDaTesto() cannot read is tried as an ISO date on its first ten characters, so a
    // time after the date does no harm. If that fails too, the invalid date gives year 0, which
    // the callers treat as unknown.
    const QDate giorno = dataDaTesto(testo);
    return (giorno.isValid() ? giorno : QDate::fromString(testo.left(10), Qt::ISODate)).year();
}

// Reads each table once for everybody instead of querying per member, and only when the set's
// model needs it.
void aggiungiTitoli(Database &db, std::vector<Contribuente> &iscritti)
{
    QHash<int, int> lauree;
    for (const Riga &riga :
         db.righe(u"SELECT cd_matr, data_titolo_studio FROM titolo_studio_rag WHERE tipo_studio = 'L'"_s)) {
        // Keeps the earliest degree: 2001 followed by 1998 leaves 1998. The default passed to
        // value() makes the first year found compare with itself.
        if (const int anno = annoDi(riga.testo(1)); anno > 0)
            lauree[riga.intero(0)] = std::min(anno, lauree.value(riga.intero(0), anno));
    }
    // A sector without its date leaves the first qualification unknown.
    QHash<int, int> abilitazioni;
    // The empty string sorts before any date, so one undated sector beside one of 2010 makes the
    // minimum empty and the year 0.
    for (const Riga &riga : db.righe(u"SELECT cd_matr, MIN(COALESCE(DataAbil, '')) FROM Settori_Rag GROUP BY 1"_s))
        abilitazioni[riga.intero(0)] = riga.data(1).year();
    for (Contribuente &iscritto : iscritti) {
        // value() gives 0 for a member without an entry, and perAbilitazione() reads 0 as unknown.
        iscritto.annoLaurea = lauree.value(iscritto.cdMatr);
        iscritto.annoAbilitazione = abilitazioni.value(iscritto.cdMatr);
    }
}

// What he is registered with on the day of the fees.
struct Registrato
{
    QDate dal;
    QString sezione;
};

// The flag chooses which of the two registers the section is taken from. The letter is put in
// upper case because rigaDi() compares it exactly with the value in the set's row.
Registrato registrato(const Storia &storia, bool elenco, QDate giorno)
{
    return {storia.iscrittoDal(giorno), storia.iscrizione(elenco, giorno).sezione.lettera.toUpper()};
}

// Maps each eligible member to his registration on the day of the fees. Status comes from the
// history and not from the member's table, so a change that takes effect by that day counts.
QHash<int, Registrato> registrati(const Sessione &sessione, const Emissione &emissione)
{
    const bool elenco = emissione.parametri.ambito.soggetti == Soggetti::Elenco;
    const QDate giorno = giornoDelleQuote(sessione, emissione.parametri.ambito.anno);
    QHash<int, Registrato> trovati;
    for (const Storia &storia : Storia::tutte(sessione)) {
        const Storia::Posizioni sue = storia.posizioni(giorno);
        const Storia::Posizione &qui = elenco ? sue.elenco : sue.ravi;
        // Being in the special list has to agree with the run's own register, so a member is never
        // taken by the runs of both.
        if (sue.inElenco() == elenco && (qui.stato == u"IS" || (emissione.sospesi && qui.stato == u"SO")))
            trovati[storia.cdMatr()] = registrato(storia, elenco, giorno);
    }
    return trovati;
}

// Completes members already chosen by the caller. The map decides who may be returned and the SQL
// condition can only narrow it further; somebody in the map but not matched by the query is
// silently left out.
std::vector<Contribuente> leggiIscritti(const Sessione &sessione, const Emissione &emissione,
                                        const QHash<int, Registrato> &iscritti, const Condizione &dove)
{
    const ParametriQuota &parametri = emissione.parametri;
    std::vector<Contribuente> trovati;
    trovati.reserve(size_t(iscritti.size()));
    // WHERE 1 is always true and lets the condition begin with AND, or be empty.
    for (const Riga &riga : sessione.db.righe(
             u"SELECT cd_matr, ds_cognome, ds_nome, nr_collegio, dt_nascita, dt_prima_iscrizione, dt_anzianita, "
             "%1 AS valore, cd_tip_pagamento, fl_quota_ridotta, fl_spedizione NOT IN ('0', '') AS "
             "posta FROM ragioniere WHERE 1%2 ORDER BY cd_matr"_s.arg(espressioneChiave(parametri.criteri.suddivisione),
                                                                      dove.testo),
             dove.valori)) {
        const auto suo = iscritti.find(riga.intero(u"cd_matr"));
        if (suo == iscritti.end())
            continue;
        // The section comes from the history as of the fee day, like the registration date below;
        // the other keys come from the column selected as valore.
        const bool perSezione = parametri.criteri.suddivisione == Suddivisione::Sezione;
        trovati.push_back({.cdMatr = riga.intero(u"cd_matr"),
                           .nome = riga.testo(u"ds_cognome") + u' ' + riga.testo(u"ds_nome"),
                           .numero = riga.testo(u"nr_collegio"),
                           .nascita = riga.data(u"dt_nascita"),
                           .iscrizione = suo->dal,
                           .primaIscrizione = riga.data(u"dt_prima_iscrizione"),
                           .anzianita = riga.data(u"dt_anzianita"),
                           .valoreChiave = perSezione ? suo->sezione : riga.testo(u"valore"),
                           .tipoPagamento = riga.testo(u"cd_tip_pagamento").trimmed(),
                           .quotaRidotta = riga.vero(u"fl_quota_ridotta"),
                           .perPosta = riga.vero(u"posta")});
    }
    if (parametri.criteri.modello() == Modello::Abilitazione)
        aggiungiTitoli(sessione.db, trovati);
    return trovati;
}

std::vector<Contribuente> leggiIscritti(const Sessione &sessione, const Emissione &emissione)
{
    // Both conditions begin with AND, as the shared reader expects.
    const Condizione vivi{u" AND "_s + sqlVivi(emissione.parametri.ambito.anno)};
    return leggiIscritti(sessione, emissione, registrati(sessione, emissione), nellAlbo(emissione) + vivi);
}

std::vector<Contribuente> leggiPraticanti(const Sessione &sessione, const Emissione &emissione)
{
    // The end of a suspension is not in the trainee's own row, so it is fetched from his latest
    // status event.
    const Condizione dove = attivi(u"cd_stato_corr"_s,
                                   u"(SELECT dt_finale FROM status_praticante WHERE rowid = %1)"_s.arg(
                                       Tirocinio::sqlUltimoEvento(u"praticante.cd_matr"_s, Tirocinio::delloStato)),
                                   sessione, emissione);
    std::vector<Contribuente> trovati;
    for (const Riga &riga : sessione.db.righe(
             u"SELECT cd_matr, ds_cognome, ds_nome, %1 AS numero, dt_nascita, dt_iscrizione, dt_fine_pratica, "
             "codice_contribuente FROM praticante WHERE %2 ORDER BY ds_cognome, ds_nome"_s.arg(
                 NumeroIscrizione::espressioneTesto(sessione, u"P"), dove.testo),
             dove.valori)) {
        // The kind of payment is left empty, so addebita() keeps the one chosen for the run.
        trovati.push_back({.cdMatr = riga.intero(u"cd_matr"),
                           .nome = riga.testo(u"ds_cognome") + u' ' + riga.testo(u"ds_nome"),
                           .numero = riga.testo(u"numero"),
                           .nascita = riga.data(u"dt_nascita"),
                           .iscrizione = riga.data(u"dt_iscrizione"),
                           .finePratica = riga.data(u"dt_fine_pratica"),
                           // A trainee has no court of his own.
                           .valoreChiave = QString::number(sessione.collegio.codiceTribunale),
                           .codiceContribuente = riga.testo(u"codice_contribuente")});
    }
    return trovati;
}

std::vector<Contribuente> leggiSocieta(const Sessione &sessione, const Emissione &emissione)
{
    // The end is taken from the latest suspension event, by cd_iter and then by Progressivo.
    // attivi() must come first in the sum, because the register condition starts with AND.
    const Condizione dove = attivi(u"cd_stato_attuale"_s,
                                   u"(SELECT dt_fine_sosp FROM associati_status s WHERE s.cd_gruppo = "
                                   "associati.cd_gruppo AND cd_evento = 'SO' AND COALESCE(cd_ordine_collegio_iter_ext, "
                                   "0) = 0 ORDER BY cd_iter DESC, Progressivo DESC LIMIT 1)"_s,
                                   sessione, emissione)
                            + nellAlbo(emissione);
    std::vector<Contribuente> trovate;
    for (const Riga &riga : sessione.db.righe(
             u"SELECT cd_gruppo, ds_descrizione, nr_sezione, dt_iscrizione FROM associati WHERE "_s + dove.testo,
             dove.valori)) {
        // No birth date or key is filled in; applicabili() drops the criteria that would ask for
        // them.
        trovate.push_back({.cdMatr = riga.intero(u"cd_gruppo"),
                           .nome = riga.testo(u"ds_descrizione"),
                           .numero = riga.testo(u"nr_sezione"),
                           .iscrizione = riga.data(u"dt_iscrizione")});
    }
    return trovate;
}

std::vector<Contribuente> leggi(const Sessione &sessione, const Emissione &emissione)
{
    const Soggetti soggetti = emissione.parametri.ambito.soggetti;
    return iscritti(soggetti)                 ? leggiIscritti(sessione, emissione)
           : soggetti == Soggetti::Praticanti ? leggiPraticanti(sessione, emissione)
                                              : leggiSocieta(sessione, emissione);
}

} // namespace

QDate giornoDelleQuote(const Sessione &sessione, int anno)
{
    // Fees of 2025 prepared in November 2024 are judged on 2025-01-01; the same run made on 3
    // March 2025 is judged on 3 March.
    return std::max(sessione.dialogo.oggi(), QDate(anno, 1, 1));
}

QString sqlVivi(int anno)
{
    // For 2025 a death on 2024-12-31 excludes the member and one on 2025-01-01 does not. A
    // deceased member without a date compares as an empty string, which is smaller, and is
    // excluded too.
    return u"NOT (%1 AND COALESCE(dt_decesso, '') < '%2-01-01')"_s.arg(sqlDeceduto()).arg(anno);
}

std::vector<Contribuente> leggiContribuenti(const Sessione &sessione, const Emissione &emissione)
{
    const Soggetti soggetti = emissione.parametri.ambito.soggetti;
    std::vector<Contribuente> trovati = leggi(sessione, emissione);
    // Only this entry point refuses an empty result. sospesiEsclusi() calls leggi() directly,
    // since finding nobody is a normal answer there.
    if (trovati.empty()) {
        const QString chi = iscritti(soggetti)                 ? sessione.edizione.professionisti
                            : soggetti == Soggetti::Praticanti ? u"Praticanti"_s
                                                               : u"STP"_s;
        throw Rifiuto(u"Non esistono %1 con i parametri impostati!"_s.arg(chi), {}, Icona::Errore, u"ATTENZIONE!"_s);
    }
    return trovati;
}

QStringList sospesiEsclusi(const Sessione &sessione, Emissione emissione, const std::vector<Contribuente> &contribuenti)
{
    if (emissione.sospesi)
        return {};
    // The parameter is a copy, so the caller's emission keeps its own choice.
    emissione.sospesi = true;
    QMap<int, QString> esclusi;
    for (const Contribuente &chi : leggi(sessione, emissione))
        esclusi.insert(chi.cdMatr, chi.nome);
    // Works by number, not by name, so two people of the same name are kept apart. The caller must
    // pass everybody who was read, also those it did not charge for another reason, or they would
    // be listed as suspended.
    for (const Contribuente &chi : contribuenti)
        esclusi.remove(chi.cdMatr);
    QStringList nomi = esclusi.values();
    nomi.sort();
    return nomi;
}

// Applies no test of status, register or death: whoever is asked for gets an entry. It looks up
// one history per member, so its cost grows with the set.
std::vector<Contribuente> leggiIscritti(const Sessione &sessione, const Emissione &emissione, const QSet<int> &chi)
{
    const QDate giorno = giornoDelleQuote(sessione, emissione.parametri.ambito.anno);
    QHash<int, Registrato> iscritti;
    for (const int cdMatr : chi) {
        const Storia storia = Storia::di(sessione, cdMatr);
        iscritti[cdMatr] = registrato(storia, storia.ultimoElenco(giorno), giorno);
    }
    // The numbers travel as one bound list, so the statement stays the same however many there
    // are.
    return leggiIscritti(
        sessione, emissione, iscritti,
        {u" AND cd_matr IN (SELECT value FROM json_each(?))"_s, {comeElenco(QVariantList(chi.begin(), chi.end()))}});
}

// A quick check that ignores year, dates and register. Passing it does not promise anybody to
// charge, and leggiContribuenti() may still refuse.
QString nessunIscritto(Database &db, Soggetti soggetti)
{
    if (soggetti == Soggetti::Praticanti
        && !db.esiste(u"SELECT 1 FROM praticante WHERE cd_stato_corr IN ('IS', 'PD', 'SO', 'IN')"_s))
        return u"Non ci sono praticanti iscritti!"_s;
    if (soggetti == Soggetti::Societa
        && !db.esiste(u"SELECT 1 FROM associati WHERE cd_stato_attuale IN ('IS', 'SO')"_s))
        return u"Non ci sono società iscritte!"_s;
    return {};
}

} // namespace Quote
