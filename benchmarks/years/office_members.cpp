/*
 * Plays the facts of a member's life at the office, from application and council vote to
 * suspension, corrections and disciplinary cases. A handler looks the person up in the notebook
 * (taccuino), throws Saltato when his state does not allow the fact, has the register procedures
 * write to the database and notes what should now hold. Entry, return, passage and cancellation
 * take two steps: the request sets persona.domanda and domandaElenco, then decidi or ritira closes
 * it. The turns in persona.svolte carry the text of their fact, so annulla and correggiData can
 * treat the turns of one fact together.
 */
#include "office.h"

#include "registers/discipline/procedures.h"
#include "registers/members/contacts/contacts.h"
#include "registers/members/record/record.h"
#include "registers/procedures/deliberations.h"
#include "registers/procedures/events.h"
#include "registers/procedures/offices.h"
#include "registers/procedures/suspensions.h"
#include "registers/trainees/record/record.h"
#include "registers/trainees/trainee.h"

namespace Anni {

void Ufficio::presentaDomanda(const Fatto &fatto)
{
    if (taccuino.trova(fatto.chi))
        throw Saltato();
    const bool elenco = fatto.numero(u"special"_s);
    const QString motivo = fatto.testo(u"why"_s, u"IS"_s);
    Persona persona = nuovaPersona(fatto.chi);
    if (const QString praticante = fatto.testo(u"was"_s); !praticante.isEmpty()) { // copied from his record
        const Persona *righePrima = taccuino.trova(praticante);
        // The guard below is not armed yet, so this way out has to erase the entry itself.
        if (!righePrima) {
            taccuino.persone.erase(fatto.chi);
            throw Saltato();
        }
        persona.cognome = righePrima->cognome;
        persona.nome = righePrima->nome;
        persona.codiceFiscale = righePrima->codiceFiscale;
        persona.nascita = righePrima->nascita;
        persona.donna = righePrima->donna;
    }
    // An exception from here on, in presentata or in the registration, takes the entry out again.
    // If it stayed, the check at the top would skip a later application by the same person.
    auto dimentica = qScopeGuard([&] { taccuino.persone.erase(fatto.chi); });
    QVariantMap data = presentata(fatto, motivo);
    // Inserting a map overwrites keys that presentata has already set. The date is the 25th
    // birthday: born on 10 March 1980 gives 10 March 2005.
    if (motivo == u"TR")
        data.insert({{u"cd_sg_prov_collegio"_s, u"MO"_s}, {u"cd_data_dal"_s, persona.nascita.addYears(25)}});
    // The register number is raised to at least 1, so 0 becomes 1 and 2 stays 2. The house number
    // is the person's sign without its first character: C12 lives at VIA EMILIA 12.
    persona.chiave = Domande::registra(db, {.elencoSpeciale = elenco,
                                            .nrAlbo = std::max(1, fatto.numero(u"register"_s)),
                                            .persona = {{u"ds_cognome"_s, persona.cognome},
                                                        {u"ds_nome"_s, persona.nome},
                                                        {u"cd_sesso"_s, persona.donna ? u"F"_s : u"M"_s},
                                                        {u"dt_nascita"_s, persona.nascita},
                                                        {u"ds_luogo_nascita"_s, u"BOLOGNA"_s},
                                                        {u"cd_sg_prov_nascita"_s, u"BO"_s},
                                                        {u"cd_sta_nascita"_s, u"ITA"_s},
                                                        {u"cd_fiscale"_s, persona.codiceFiscale},
                                                        {u"ds_ind_res"_s, u"VIA EMILIA "_s + fatto.chi.mid(1)},
                                                        {u"ds_comune_res"_s, u"IMOLA"_s},
                                                        {u"cd_cap_res"_s, u"40026"_s},
                                                        {u"cd_sg_prov_res"_s, u"BO"_s},
                                                        {u"codice_trib"_s, sessione.collegio.codiceTribunale}},
                                            .dati = data});
    persona.domanda = u"enter"_s;
    persona.domandaElenco = elenco;
    dimentica.dismiss();
    taccuino.persone[fatto.chi] = persona;
}

void Ufficio::decidi(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (persona.domanda.isEmpty())
        throw Saltato();
    const bool si = fatto.testo(u"vote"_s, u"yes"_s) == u"yes";
    // A fact of 10 May with on=3 May and no from gives 3 May for both dates; without on the
    // council sits on the day of the fact.
    const QDate consiglio = fatto.con.contains(u"on"_s) ? fatto.data(u"on"_s) : fatto.giorno; // entered late
    const QDate decorrenza = fatto.con.contains(u"from"_s) ? fatto.data(u"from"_s) : consiglio;
    const bool elenco = persona.domandaElenco;
    const auto esito = Delibere::decidi(sessione, {.domanda = rigaDomanda(persona),
                                                   .esito = si ? Delibere::Esito::Approvata : Delibere::Esito::Respinta,
                                                   .data = consiglio,
                                                   .decorrenza = decorrenza,
                                                   .numeri = {.sezione = sezione(persona)}});
    Delibere::concludi(sessione, esito);
    persona.chiave = esito.cdMatr;
    // Empties the request and keeps its kind for the branches below. It comes before the test of
    // the vote, so a refused request no longer counts as pending either.
    const QString cosa = std::exchange(persona.domanda, {});
    if (!si)
        return;
    const QString riga = fatto.riga();
    if (cosa == u"leave" || cosa == u"death") {
        persona.svolte.push_back({decorrenza, Svolta::Esce, elenco, {}, riga, consiglio});
        persona.morto |= cosa == u"death";
    } else if (cosa == u"pass") {
        // Out of one list and into the other on the same day. Both turns carry the same riga, so
        // annulla removes the pair and correggiData moves the pair.
        persona.svolte.push_back({decorrenza, Svolta::Esce, elenco, {}, riga, consiglio});
        persona.svolte.push_back({decorrenza, Svolta::Entra, !elenco, {}, riga, decorrenza});
    } else {
        // An entry does not start before the council has met: a vote of 12 May from 1 May counts
        // from 12 May, from 1 June it counts from 1 June. Leaving and passing keep decorrenza as
        // it is, even when it lies before the vote.
        const QDate dal = std::max(consiglio, decorrenza);
        persona.svolte.push_back({dal, Svolta::Entra, elenco, {}, riga, dal});
    }
}

// Needs an active person with no pending request, since persona.domanda holds one request at a
// time. The turn out of the list is added by decidi, not here.
void Ufficio::cancella(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (!persona.domanda.isEmpty() || !persona.attivo(fatto.giorno))
        throw Saltato();
    const bool elenco = persona.presente(true, fatto.giorno);
    const QString motivo = fatto.testo(u"why"_s, u"RI"_s);
    Domande::registra(db, {.tipo = Domande::Tipo::Cancellazione,
                           .elencoSpeciale = elenco,
                           .cdMatr = persona.chiave,
                           .dati = presentata(fatto, motivo)});
    // DE becomes a death, for which decidi also sets morto; any other reason is a plain leave.
    persona.domanda = motivo == u"DE" ? u"death"_s : u"leave"_s;
    persona.domandaElenco = elenco;
}

// Only for someone who has been in before: there must be turns, but he must not be active on that
// day. The list comes from the fact, not from where he was.
void Ufficio::reiscrivi(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (!persona.domanda.isEmpty() || persona.svolte.empty() || persona.attivo(fatto.giorno))
        throw Saltato();
    const bool elenco = fatto.numero(u"special"_s);
    Domande::registra(db, {.tipo = Domande::Tipo::Reiscrizione,
                           .elencoSpeciale = elenco,
                           .cdMatr = persona.chiave,
                           .dati = presentata(fatto, u"RE"_s)});
    persona.domanda = u"return"_s;
    persona.domandaElenco = elenco;
}

void Ufficio::passa(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (!persona.domanda.isEmpty() || !persona.attivo(fatto.giorno))
        throw Saltato();
    const bool elenco = persona.presente(true, fatto.giorno);
    Domande::registra(db, {.tipo = Domande::Tipo::Passaggio,
                           .elencoSpeciale = elenco,
                           .cdMatr = persona.chiave,
                           .dati = presentata(fatto, {})});
    // domandaElenco keeps the list he is leaving; decidi gets the new one by negating it.
    persona.domanda = u"pass"_s;
    persona.domandaElenco = elenco;
}

void Ufficio::ritira(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (persona.domanda.isEmpty())
        throw Saltato();
    Domande::elimina(sessione, rigaDomanda(persona));
    persona.domanda.clear();
    // Without turns he had only his first application, so he leaves the notebook and may apply
    // again as unknown. The reference persona must not be used after the erase.
    if (persona.svolte.empty())
        taccuino.persone.erase(fatto.chi);
}

void Ufficio::sospendi(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (!persona.attivo(fatto.giorno))
        throw Saltato();
    const bool elenco = persona.presente(true, fatto.giorno);
    const QDate da = fatto.con.contains(u"from"_s) ? fatto.data(u"from"_s) : fatto.giorno;
    const QDate fino = fatto.data(u"until"_s);
    // The leading false asks for a suspension; riprendi passes true for its end. An invalid until
    // goes in as a null, not as an invalid date.
    Sospensioni::registra(sessione, {false,
                                     persona.chiave,
                                     elenco,
                                     {{u"dt_istruttoria"_s, fatto.giorno},
                                      {u"dt_dec_canc"_s, da},
                                      {u"dt_fine_sosp"_s, fino.isValid() ? QVariant(fino) : QVariant()},
                                      {u"dt_protocollo"_s, fatto.giorno},
                                      {u"nr_protocollo"_s, fatto.testo(u"n"_s)}}});
    Eventi::chiediVariazione818(sessione, persona.chiave);
    persona.svolte.push_back({da, Svolta::Sospeso, elenco, fino, fatto.riga(), fatto.giorno});
}

void Ufficio::riprendi(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    // The list must be known first, since the state is asked for that list alone; anything but SO
    // on that day leaves nothing to resume.
    const bool elenco = persona.presente(true, fatto.giorno);
    if (persona.stato(elenco, fatto.giorno) != u"SO")
        throw Saltato();
    Sospensioni::registra(sessione, {true,
                                     persona.chiave,
                                     elenco,
                                     {{u"dt_istruttoria"_s, fatto.giorno},
                                      {u"dt_dec_canc"_s, fatto.giorno},
                                      {u"dt_protocollo"_s, fatto.giorno},
                                      {u"nr_protocollo"_s, fatto.testo(u"n"_s)}}});
    persona.svolte.push_back({fatto.giorno, Svolta::Riprende, elenco, {}, fatto.riga(), fatto.giorno});
}

// The last registration, cancellation or passage was entered by mistake.
void Ufficio::annulla(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    // An empty list counts as Sospeso here, so the test below refuses it and back() is reached
    // only when there is a turn. Suspensions are undone by annullaSospensione instead.
    const Svolta::Tipo tipo = persona.svolte.empty() ? Svolta::Sospeso : persona.svolte.back().tipo;
    if (!persona.domanda.isEmpty() || tipo == Svolta::Sospeso || tipo == Svolta::Riprende)
        throw Saltato();
    const QString sbagliato = persona.svolte.back().fatto;
    // Turns of other facts. If there are none the person would be left without turns, so the fact
    // is skipped. Entered and then passed: three turns, one from another fact, and the two of the
    // passage go.
    const auto altri =
        std::ranges::count_if(persona.svolte, [&](const Svolta &svolta) { return svolta.fatto != sbagliato; });
    if (altri == 0)
        throw Saltato();
    Eventi::eliminaUltimo(sessione, ultimoEvento(persona, u"cd_evento IN ('AL', 'EL')"_s));
    std::erase_if(persona.svolte, [&](const Svolta &svolta) { return svolta.fatto == sbagliato; });
    // A last turn of Esce may have been a death, which is now undone. A passage ends with Entra
    // and does not come here.
    if (tipo == Svolta::Esce)
        persona.morto = false;
}

void Ufficio::annullaSospensione(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    // Empty counts as Entra, which the test refuses. One turn is popped, as sospendi and riprendi
    // add one each.
    const Svolta::Tipo tipo = persona.svolte.empty() ? Svolta::Entra : persona.svolte.back().tipo;
    if (tipo != Svolta::Sospeso && tipo != Svolta::Riprende)
        throw Saltato();
    Sospensioni::elimina(sessione, ultimoEvento(persona, u"cd_mot_evento IN ('SO', 'RS')"_s));
    persona.svolte.pop_back();
}

void Ufficio::correggiData(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (persona.svolte.empty()
        || (persona.svolte.back().tipo != Svolta::Entra && persona.svolte.back().tipo != Svolta::Esce))
        throw Saltato();
    Record letto = *SchedaIscritto::leggi(db, persona.chiave);
    const auto posizione = SchedaIscritto::posizione(sessione, letto);
    // Without by the date goes back one day: 5 June becomes 4 June. by=0 changes nothing and is
    // skipped.
    const QDate giusta = posizione.data.addDays(fatto.con.contains(u"by"_s) ? fatto.numero(u"by"_s) : -1);
    if (giusta == posizione.data)
        throw Saltato();
    SchedaIscritto::salva(sessione, letto, posizione, {{}, posizione.numero, giusta});
    // Both giorno and deciso take the new date, so a leave decided on 12 May from 1 June ends with
    // one date for the two.
    for (Svolta &svolta : persona.svolte) // a passage has two
        if (svolta.fatto == persona.svolte.back().fatto)
            svolta.giorno = svolta.deciso = giusta;
}

void Ufficio::correggiNumero(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (!persona.attivo(fatto.giorno))
        throw Saltato();
    Record letto = *SchedaIscritto::leggi(db, persona.chiave);
    const auto posizione = SchedaIscritto::posizione(sessione, letto);
    SchedaIscritto::salva(sessione, letto, posizione, {{}, fatto.numero(u"to"_s), posizione.data});
}

void Ufficio::rinomina(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    // The code goes first: the record read below then already holds the new code and birth date.
    if (fatto.numero(u"code"_s) == 1 && persona.iscritto())
        correggiCodice(persona);
    persona.cognome = fatto.testo(u"surname"_s).replace(u'_', u' ');
    // Members and trainees are read and saved by different procedures, so iscritto() must choose
    // before persona.chiave is used. A member's save also takes his number and date, passed back
    // as they are.
    if (persona.iscritto()) {
        Record letto = *SchedaIscritto::leggi(db, persona.chiave);
        const auto posizione = SchedaIscritto::posizione(sessione, letto);
        SchedaIscritto::salva(sessione, letto, posizione,
                              {{{u"ds_cognome"_s, persona.cognome}}, posizione.numero, posizione.data});
    } else {
        Record letto = Praticanti::leggi(db, persona.chiave);
        Praticanti::salvaScheda(sessione, letto, {{u"ds_cognome"_s, persona.cognome}});
    }
}

// He was born a day later. The index is told so; the ministry gets him as a new one.
void Ufficio::correggiCodice(Persona &persona)
{
    // The old code must be kept before calcolaCodice replaces it, as the index entry is still
    // filed under it.
    const QString vecchio = persona.codiceFiscale;
    persona.nascita = persona.nascita.addDays(1);
    calcolaCodice(persona);
    // Moves the entry to the new code with its address. Someone the index does not have yet yields
    // an empty node and nothing is done.
    if (auto suo = taccuino.indice.extract(vecchio)) {
        suo.key() = persona.codiceFiscale;
        taccuino.indice.insert(std::move(suo));
    }
    Record letto = *SchedaIscritto::leggi(db, persona.chiave);
    SchedaIscritto::memorizza(sessione, letto,
                              {{u"cd_fiscale"_s, persona.codiceFiscale}, {u"dt_nascita"_s, persona.nascita}});
}

void Ufficio::trasloca(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    const QString via = persona.via = fatto.testo(u"street"_s).replace(u'_', u' ');
    if (persona.iscritto()) {
        Record letto = *SchedaIscritto::leggi(db, persona.chiave);
        SchedaIscritto::memorizza(sessione, letto, {{u"ds_ind_res"_s, via}});
    } else {
        Record letto = Praticanti::leggi(db, persona.chiave);
        Praticanti::salvaRecapiti(sessione, letto, {{u"ds_ind_res"_s, via}});
    }
}

// The contacts window, with what it does to the mark for the national index.
void Ufficio::pec(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    const QString indirizzo = fatto.testo(u"to"_s);
    Record letto = *SchedaIscritto::leggi(db, persona.chiave);
    QVariantMap cambiati{{u"ds_legalmail"_s, testoONull(indirizzo)}};
    if (!indirizzo.isEmpty()) // the Ministry's stays
        cambiati[u"ds_legalmail2"_s] = indirizzo;
    // 1 and 3 turn into 2; with any other state the column is left out of the changes.
    if (const int stato = letto.intero(u"cd_ini_pec"); stato == 1 || stato == 3)
        cambiati[u"cd_ini_pec"_s] = 2;
    RecapitiIscritto::salva(sessione, letto, cambiati, {});
    persona.pec = indirizzo;
}

void Ufficio::eleggi(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (!persona.attivo(fatto.giorno))
        throw Saltato();
    const QString ufficio = db.valore(u"SELECT cd_tip_evento FROM tb_cariche WHERE ds_tip_evento = ? COLLATE NOCASE"_s,
                                      fatto.testo(u"as"_s, u"Consigliere"_s))
                                .toString();
    Cariche::assegna(sessione, persona.chiave, ufficio, fatto.giorno, fatto.data(u"until"_s));
}

void Ufficio::apriProcedimento(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    Procedimenti::aggiungi(sessione, {{u"cd_matr"_s, persona.chiave},
                                      {u"id_tipo_disciplinare"_s,
                                       db.valore(u"SELECT MIN(id_tipo_disciplinare) FROM tb_tipi_disciplinare"_s)},
                                      {u"descrizione"_s, u"Esposto"_s},
                                      {u"dt_istruttoria"_s, fatto.giorno}});
}

void Ufficio::chiudiProcedimento(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    auto aperto = db.primaRiga(u"SELECT rowid AS riga, * FROM disciplinare WHERE cd_matr = ? AND dt_chiusura IS NULL"_s,
                               persona.chiave);
    if (!aperto)
        throw Saltato();
    // The measure depends on the parity of the day: the 14th gives 2, the 15th gives 3. addMonths
    // stays within the month it lands in, so 30 November ends on the last day of February.
    Procedimenti::modifica(sessione, *aperto,
                           {{u"dt_chiusura"_s, fatto.giorno},
                            {u"tipo_provvedimento"_s, 2 + fatto.giorno.day() % 2},
                            {u"dt_fine_pub"_s, fatto.giorno.addMonths(3)}});
}

} // namespace Anni
