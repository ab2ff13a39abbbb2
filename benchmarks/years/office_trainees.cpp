/*
 * Takes a trainee through application, decision, practice, interruption, examination and
 * cancellation, as facts of the simulated office. Each method first tests the person's domanda and
 * corso and throws Saltato when the fact does not fit, then calls the register's own code and
 * brings the notebook's Persona into line. domanda holds an open application, and corso the stage
 * that decides which facts may follow. Some methods also report through strano when the register's
 * answer contradicts what has just been done.
 */
#include "office.h"

#include "registers/common/people/person_key.h"
#include "registers/common/status/traineeship.h"
#include "registers/exam/exams.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/applications/decisions.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainee_procedures/events/history.h"
#include "registers/trainee_procedures/events/status_deliberations.h"
#include "registers/trainee_procedures/follow_up/attestations.h"
#include "registers/trainee_procedures/follow_up/reminders.h"
#include "registers/trainees/record/record.h"
#include "registers/trainees/supervisor/supervisor.h"
#include "registers/trainees/trainee.h"

namespace Anni {

void Ufficio::presentaPraticante(const Fatto &fatto)
{
    if (taccuino.trova(fatto.chi))
        throw Saltato();
    Persona persona = nuovaPersona(fatto.chi);
    // Until dismiss is called, leaving by an exception takes the person out of the notebook, so a
    // refused application leaves nobody half entered and the same name can be tried again.
    auto dimentica = qScopeGuard([&] { taccuino.persone.erase(fatto.chi); });
    QVariantMap data = presentata(fatto);
    data.remove(u"cd_mot_evento"_s);
    data.insert({{u"fl_prov"_s, 0}});
    // The key returned here is provisional: decidiPraticante finds the application by it and then
    // puts the trainee's number in its place. The address comes from the name without its first
    // letter, so M9001 lives at VIA PO 9001.
    persona.chiave = DomandePrat::SalvaDomandaIscrizione(db,
                                                         {{{u"ds_cognome"_s, persona.cognome},
                                                           {u"ds_nome"_s, persona.nome},
                                                           {u"cd_sesso"_s, persona.donna ? u"F"_s : u"M"_s},
                                                           {u"dt_nascita"_s, persona.nascita},
                                                           {u"ds_luogo_nascita"_s, u"BOLOGNA"_s},
                                                           {u"cd_prov_nascita"_s, u"BO"_s},
                                                           {u"cd_sta_nascita"_s, u"ITA"_s},
                                                           {u"cd_fiscale"_s, persona.codiceFiscale},
                                                           {u"ds_ind_res"_s, u"VIA PO "_s + fatto.chi.mid(1)},
                                                           {u"ds_com_res"_s, u"BUDRIO"_s},
                                                           {u"cd_cap_res"_s, u"40054"_s},
                                                           {u"cd_prov_res"_s, u"BO"_s}},
                                                          data},
                                                         false);
    persona.domanda = u"enter"_s;
    dimentica.dismiss();
    // persona is a local copy, so key and domanda reach the notebook only with this line.
    taccuino.persone[fatto.chi] = persona;
}

void Ufficio::decidiPraticante(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (persona.domanda.isEmpty())
        throw Saltato();
    // Must run before persona.chiave changes, since the application is filed under the key held
    // until now. If several are open, MAX takes the latest row.
    const qint64 riga = db.valore(u"SELECT MAX(rowid) FROM tb_domande_prat WHERE nr_collegio = ? AND "
                                  "st_istruttoria = 'DP'"_s,
                                  persona.chiave)
                            .toLongLong();
    // A cancellation keeps the number and only closes the course; an admission gives a new number
    // and opens it.
    if (persona.domanda == u"leave") {
        DomandePrat::DeliberaCancellazione(sessione, riga, fatto.giorno, fatto.giorno);
        persona.corso = u"CA"_s;
    } else {
        const int numero = ChiavePersona::nuova(db, u"P"); // as the window proposes
        DomandePrat::DeliberaIscrizione(sessione, riga, numero, fatto.giorno, fatto.giorno);
        persona.chiave = numero;
        persona.corso = u"IS"_s;
    }
    // Cleared in both cases, so a second decision on the same application is skipped.
    persona.domanda.clear();
}

// The record window: start and supervisor.
void Ufficio::iniziaPratica(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    const Persona *professionista = taccuino.trova(fatto.testo(u"with"_s));
    // The supervisor must be known to the notebook and active on that very day, and the trainee
    // must be enrolled.
    if (persona.corso != u"IS" || !professionista || !professionista->attivo(fatto.giorno))
        throw Saltato();
    Record letto = Praticanti::leggi(db, persona.chiave);
    // The supervisor's fields come ready from the register; the start date and studio_prof are
    // added so that all go in with one save.
    QVariantMap cambiati = Praticanti::professionistaIscritto(db, professionista->chiave);
    cambiati.insert({{u"dt_inizio_pratica"_s, fatto.giorno}, {u"studio_prof"_s, true}});
    Praticanti::salvaScheda(sessione, letto, cambiati);
    persona.inizio = fatto.giorno;
    persona.professionista = professionista->sigla;
    poi();
    // Recorded after the save, when the trainee's record already carries the new supervisor.
    Praticanti::registraCambioStudio(db, persona.chiave, fatto.giorno);
}

void Ufficio::cambiaProfessionista(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    const Persona *professionista = taccuino.trova(fatto.testo(u"with"_s));
    if (persona.corso != u"IS" || !professionista || !professionista->attivo(fatto.giorno))
        throw Saltato();
    Record letto = Praticanti::leggi(db, persona.chiave);
    // Unlike iniziaPratica, this saves the supervisor's fields alone, so the start date in the
    // notebook stays as it was.
    Praticanti::salvaScheda(sessione, letto, Praticanti::professionistaIscritto(db, professionista->chiave));
    persona.professionista = professionista->sigla;
    poi();
    Praticanti::registraCambioStudio(db, persona.chiave, fatto.giorno);
}

void Ufficio::interrompiPratica(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (persona.corso != u"IS")
        throw Saltato();
    // One fact covers two cases. With "suspended" set, the event is DS with a note and the course
    // becomes PD; otherwise it is IP with reason 02 and the course becomes IN. riprendiPratica
    // relies on this difference.
    const bool sospeso = fatto.numero(u"suspended"_s);
    EventiPrat::registra(sessione, {.operazione = sospeso ? u"DS"_s : u"IP"_s,
                                    .cdMatr = persona.chiave,
                                    .data = fatto.giorno,
                                    .dal = fatto.giorno,
                                    .al = fatto.data(u"until"_s),
                                    .motivo = sospeso ? u""_s : u"02"_s,
                                    .nota = sospeso ? u"Delibera"_s : u""_s});
    persona.corso = sospeso ? u"PD"_s : u"IN"_s;
    persona.fineSospensione = fatto.data(u"until"_s);
}

void Ufficio::riprendiPratica(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    if (persona.corso != u"IN" && persona.corso != u"PD")
        throw Saltato();
    // Each stop has its own way back: IN is resumed with RP, PD with RS. The course must be read
    // here, before it returns to IS below.
    EventiPrat::registra(sessione, {.operazione = persona.corso == u"IN" ? u"RP"_s : u"RS"_s,
                                    .cdMatr = persona.chiave,
                                    .data = fatto.giorno,
                                    .dal = fatto.giorno});
    persona.corso = u"IS"_s;
}

// An attestation of all the time since the last one.
void Ufficio::attesta(const Fatto &fatto)
{
    const Persona &persona = conosciuta(fatto);
    if (persona.corso != u"IS")
        throw Saltato();
    const auto ultimo = Tirocinio::ultimoEvento(db, persona.chiave, u"cd_tip_evento = 'RE' AND cd_mot_evento = 'P'"_s);
    // Starts the day after the last attested one, so periods neither overlap nor leave a gap:
    // after one ending on 31 March the next begins on 1 April. With none yet, it starts with the
    // traineeship.
    const QDate dal = ultimo ? ultimo->data(u"dt_finale").addDays(1) : Tirocinio::inizio(db, persona.chiave);
    // A second attestation on the same day would start tomorrow, so it is skipped. A period of a
    // single day is allowed.
    if (dal > fatto.giorno)
        throw Saltato();
    AttestatiPrat::salva(sessione, persona.chiave, 0,
                         {{u"cd_mot_evento"_s, u"P"_s},
                          {u"dt_delibera"_s, dal},
                          {u"dt_finale"_s, fatto.giorno},
                          {u"dt_evento"_s, fatto.giorno},
                          {u"ds_note"_s, u"Buono"_s},
                          {u"nr_protocollo"_s, u""_s}});
    // Looks one day ahead: whoever has attested up to today must not be among the late ones
    // tomorrow.
    const Condizione inRitardo = SollecitiPrat::CercaScadenze(fatto.giorno.addDays(1), SollecitiPrat::Tutti, false);
    for (const Record &riga : db.tutte(inRitardo.testo, inRitardo.valori))
        if (riga.intero(u"cd_matr") == persona.chiave)
            strano(fatto, u"ha consegnato l'attestato fino a oggi ed è in ritardo"_s);
}

void Ufficio::finisciPratica(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    // Only a running practice can end; one that is interrupted or suspended has to be resumed
    // first.
    if (persona.corso != u"IS")
        throw Saltato();
    EventiPrat::registra(sessione,
                         {.operazione = u"FP"_s, .cdMatr = persona.chiave, .data = fatto.giorno, .dal = fatto.giorno});
    persona.corso = u"FP"_s;
}

void Ufficio::esamina(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    // promosso is tested too, because the course stays FP after the examination and would let the
    // same trainee in again.
    if (persona.corso != u"FP" || persona.promosso)
        throw Saltato();
    db.inserisci(u"esami_abilitazione"_s, {{u"DataEsame"_s, fatto.giorno}});
    // Read straight after the insert, before another insert can change the last key.
    const int esamina = int(db.ultimaChiave());
    // A missing proposal is reported, but the trainee is enrolled all the same and the fact goes
    // on.
    if (!Esami::ammissibili(db, esamina, {}).contains(persona.chiave))
        strano(fatto, u"ha finito e non è proposto per l'esame"_s);
    poi();
    Esami::iscrivi(db, esamina, {persona.chiave});
    // iscrivi must have made this row, since the result is dereferenced at once.
    Record letto = *db.primaRiga(u"SELECT rowid AS riga, * FROM esami_abilitazione_praticanti WHERE "
                                 "ID_esami_abilitazione = ? AND cd_matr = ?"_s,
                                 esamina, persona.chiave);
    poi();
    Esami::salvaScheda(db, letto, {{u"cd_promosso"_s, u"S"_s}, {u"votazione"_s, u"88"_s}});
    persona.promosso = true;
}

void Ufficio::cancellaPraticante(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    // Needs a course that was opened and not yet closed, and no application pending. Practice that
    // is running, interrupted, suspended or finished can all be cancelled.
    if (!persona.domanda.isEmpty() || persona.corso.isEmpty() || persona.corso == u"CA")
        throw Saltato();
    DomandePrat::SalvaDomandaCancellazione(db, persona.chiave, presentata(fatto, u"RI"_s));
    // Only the application is noted; the course becomes CA when decidiPraticante finds "leave".
    persona.domanda = u"leave"_s;
}

// The last event of a trainee was entered by mistake.
void Ufficio::annullaPraticante(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    // RE events are left out because attesta adds them without changing the course, so undoing one
    // would not match any step in corsi.
    const auto ultimo =
        db.primaRiga(u"SELECT rowid AS riga, * FROM status_praticante WHERE cd_matr = ? AND cd_tip_evento <> 'RE' "
                     "ORDER BY cd_prg DESC"_s,
                     persona.chiave);
    // At least two courses are needed, because after the last is removed another must remain to go
    // back to.
    if (!ultimo || !EventiPrat::eliminabile(*ultimo) || !persona.domanda.isEmpty() || persona.corsi.size() < 2)
        throw Saltato();
    EventiPrat::elimina(sessione, *ultimo);
    // The last entry of corsi is the current course: with IS, IN the undo removes IN and the
    // trainee is IS again.
    persona.corsi.removeLast();
    persona.corso = persona.corsi.last();
}

} // namespace Anni
